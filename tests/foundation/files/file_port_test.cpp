/*
 * Checks positions, sizes and sharing of CFilePort, then typed values through CFileContainer. The
 * fixture supplies the file, and CodeOf returns the code of a CFileError, or 0 when the work
 * succeeds.
 */
#include "foundation/files/file_container.h"
#include "foundation/files/file_error.h"
#include "foundation/files/test_folder.h"

namespace Velmar {
namespace {

DWORD CodeOf(auto work)
{
    try {
        work();
    } catch (const CFileError& error) {
        return error.GetCode();
    }
    return 0;
}

class FilePort : public TestFolder {
protected:
    CFile file = MakeFile(L"\u30d5\u30a1\u30a4\u30eb.bin");
};

TEST_F(FilePort, ReadsWritesAndCuts)
{
    CFilePort port(file, kOpen_ReadWrite);
    const std::string text(100, 'x');
    port.Write(text.data(), 100);
    // Writing at a place moves the position behind the written bytes, here to 10, while the size
    // stays 100. Cutting the file to 10 then leaves the position at the new end.
    port.WriteAt("0123456789", 10, 0);
    EXPECT_EQ(port.GetSize(), 100u);
    EXPECT_EQ(port.GetPosition(), 10u);
    port.SetSize(10);
    EXPECT_EQ(port.GetPosition(), 10u);

    char read[8] = {};
    // Four bytes from 2 are "2345" and leave the position at 6. One step back, two more bytes are
    // "56". The zeros set before end the string.
    port.ReadAt(read, 4, 2);
    port.ReadAtOffset(read + 4, 2, -1);
    EXPECT_STREQ(read, "234556");
    // Only three bytes are left from 7 on. A partial read succeeds and fills the rest with zeros,
    // but the next one, starting at the end, fails unless it asks for nothing.
    port.ReadAt(read, 8, 7);
    EXPECT_EQ(std::string(read, 8), std::string("789\0\0\0\0\0", 8)) << "nothing is left of what was there";
    EXPECT_EQ(CodeOf([&] { port.Read(read, 1); }), ERROR_HANDLE_EOF);
    EXPECT_EQ(CodeOf([&] { port.Read(read, 0); }), 0u);

    // Just above 4 GB, so sizes and positions must keep more than 32 bits.
    port.SetSize(0x1'0000'0004);
    port.ReadAt(read, 4, 0x1'0000'0000);
    EXPECT_EQ(port.GetPosition(), 0x1'0000'0004u);
    port.Close();
    EXPECT_FALSE(port.IsOpen());
}

TEST_F(FilePort, SharesByItsMode)
{
    CFilePort reader(file, kOpen_ReadShared);
    CFilePort other(file, kOpen_ReadShared);
    // The shared readers tolerate a writer. A second writer is refused, and so is plain
    // kOpen_Read, which doesn't put up with the open writer.
    CFilePort writer(file, kOpen_ReadWrite);
    EXPECT_EQ(CodeOf([&] { CFilePort(file, kOpen_ReadWrite); }), ERROR_SHARING_VIOLATION);
    EXPECT_EQ(CodeOf([&] { CFilePort(file, kOpen_Read); }), ERROR_SHARING_VIOLATION);
    char byte = 0;
    EXPECT_EQ(CodeOf([&] { reader.Write(&byte, 1); }), ERROR_ACCESS_DENIED);
}

TEST_F(FilePort, CarriesTypedValuesInBothOrders)
{
    // The second pass overwrites the same 12 bytes, 4 and 8, so the file ends up in swapped order.
    for (bool isSwapped : {false, true}) {
        CFileContainer container(file, kOpen_ReadWrite);
        container.SetSwapped(isSwapped);
        container.WriteUInt32(0x12345678);
        container.WriteDouble(0.1);
        container.SetReadPosition(0);
        EXPECT_EQ(container.ReadUInt32(), 0x12345678u);
        EXPECT_EQ(container.ReadDouble(), 0.1);
    }
    CFilePort port(file, kOpen_ReadWrite);
    CFileContainer container(port);
    EXPECT_EQ(container.GetSize(), 12u);
    EXPECT_EQ(container.ReadUInt32(), 0x78563412u) << "big-endian by now";

    // After the first four bytes only two remain, too few for another value. The container must
    // notice although the file was cut through the port.
    port.SetSize(6);
    EXPECT_THROW(container.ReadUInt32(), CError) << "somebody has cut the file";
}

}  // namespace
}  // namespace Velmar
