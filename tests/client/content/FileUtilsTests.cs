using System.IO.Compression;
using Trelm.Content;

namespace Trelm.Tests;

public sealed class FileUtilsTests : RunTest
{
    [Fact]
    public void Paths_are_split_joined_and_compared()
    {
        (string Expected, string? Actual)[] cases =
        [
            // Two parts are joined by a slash. From the start of the second part, only one slash is removed.
            ("a/b", FileUtils.CombinePath("a/", "/b")), ("b", FileUtils.CombinePath("", "b")), ("a//b", FileUtils.CombinePath("a", "//b")),
            ("", FileUtils.CombinePaths()), ("a/b/c", FileUtils.CombinePaths("a", "b/", "/c")),
            // A single part gets a slash at its end.
            ("a/", FileUtils.CombinePaths("a")),
            // A dot at the start of a name does not begin an extension.
            (".bashrc", FileUtils.EraseExtension(".bashrc")), ("a.tar", FileUtils.EraseExtension("a.tar.gz")),
            ("", FileUtils.GetExtension(".bashrc")), (".gz", FileUtils.GetExtension("a.tar.gz")),
            // A dot at the end of a name does not begin one either.
            ("", FileUtils.GetExtension("a.")),
            // GetFileExt returns the extension without its dot, or the whole name if there is no dot.
            ("gz", FileUtils.GetFileExt("a.gz")), ("name", FileUtils.GetFileExt("name")),
            // A dot in the name of a folder does not begin an extension either.
            ("c.d", FileUtils.GetFileName("a.b/c.d", withExt: true)), ("c", FileUtils.GetFileName("a.b/c.d", withExt: false)),
            ("c", FileUtils.GetFileName("a.b/c", withExt: false)),
            // GetFullName returns the part after the last slash. If the only slash is at the start, it is kept.
            ("b", FileUtils.GetFullName("a/b")), ("/b", FileUtils.GetFullName("/b")),
            // The parts "." and ".." are resolved as far as possible, and backslashes become slashes.
            ("a/c", FileUtils.RelativeToAbsolutePath("a/./b/../c")), ("../a", FileUtils.RelativeToAbsolutePath("../a")),
            ("a//b", FileUtils.RelativeToAbsolutePath(@"a\\b")),
            // If a path contains several folders "Assets", the last one counts.
            ("Assets/x", FileUtils.GetPathFromAssets("/home/Assets/y/Assets/x")),
            // A path outside of the folder "Assets/Resources" gives an empty text.
            ("x/y", FileUtils.GetFullPathInResources(@"c:\Assets\Resources\x\y")), ("", FileUtils.GetFullPathInResources("x/y")),
            // Only one slash is removed.
            ("a/", FileUtils.RemoveLastSeparator("a//")),
        ];
        foreach (var (expected, actual) in cases) Assert.Equal(expected, actual);

        // HasExtension takes the extension without its dot, and distinguishes upper and lower case. ExistExtension takes the extension with
        // its dot, and upper and lower case are equal.
        Assert.True(FileUtils.HasExtension("a.txt", "txt") && FileUtils.ExistExtension("a.TXT", ".txt"));
        Assert.False(FileUtils.HasExtension("txt", "txt") || FileUtils.HasExtension("a.TXT", "txt"));

        // The first name is compared without its extension, and must have one. Its backslash counts as a slash.
        Assert.True(FileUtils.IsFilenameEqual(@"a\b.png", "a/b"));
        Assert.False(FileUtils.IsFilenameEqual("a/b", "a/b") || FileUtils.IsFilenameEqual("a/bc.png", "a/b"));
    }

    [Fact]
    public void A_file_is_written_completely_or_stays_unchanged()
    {
        var path = Folder + "/file";
        Assert.True(FileUtils.WriteFile(path, "0123456789"));
        // With an offset and a length, the method does not replace the file, but writes over its start.
        Assert.True(FileUtils.WriteFile(path, "abc"u8.ToArray(), offset: 0, length: 3));
        Assert.Equal("abc3456789", File.ReadAllText(path));
        Assert.Equal(10, FileUtils.GetFileLength(path));

        // A file can be replaced while it is being read. Reading an empty file returns null.
        using (File.OpenRead(path)) Assert.True(FileUtils.WriteFile(path, ""));
        Assert.Null(FileUtils.ReadFile(path));

        // New content is first written to a path with the ending ".new". A folder with this path makes writing fail.
        FileUtils.WriteFile(path, "old");
        Directory.CreateDirectory(path + ".new");
        Assert.False(FileUtils.WriteFile(path, "new"));
        Assert.Equal("old", File.ReadAllText(path));

        // The folder of the file must exist, and the path must not be that of a folder.
        Assert.False(FileUtils.WriteFile(Folder + "/missing/file", "x"));
        Assert.False(FileUtils.WriteFile(Folder, "x"));
    }

    [Fact]
    public void Only_matching_files_and_folders_are_deleted_and_links_are_not_followed()
    {
        foreach (var file in new[] { "keep.txt", "drop.tmp", "old/a", "new/b" })
        {
            Directory.CreateDirectory(Path.GetDirectoryName($"{Folder}/{file}")!);
            File.WriteAllText($"{Folder}/{file}", "");
        }
        // Delete the files with the extension .tmp, and the folder "old" with everything in it.
        Assert.True(FileUtils.ClearDirectory(Folder, extensions: [".tmp"], folders: ["old"]));
        var entries = Directory.GetFileSystemEntries(Folder, "*", SearchOption.AllDirectories);
        Assert.Equal(["keep.txt", "new", "new/b"], entries.Select(path => Path.GetRelativePath(Folder, path)).Order());

        // Delete a folder that contains a read-only file and a link to the folder "new". The folder "new" must stay. With removeMeta, the
        // file "copy.meta" beside the deleted folder is deleted, too.
        FileUtils.CopyDirectory(Folder + "/new", Folder + "/copy");
        File.CreateSymbolicLink(Folder + "/copy/link", Folder + "/new");
        File.SetAttributes(Folder + "/copy/b", FileAttributes.ReadOnly);
        File.WriteAllText(Folder + "/copy.meta", "");
        FileUtils.DelDir(Folder + "/copy", removeMeta: true);
        Assert.Equal(["keep.txt", "new"], Directory.GetFileSystemEntries(Folder).Select(path => Path.GetFileName(path)).Order());
        Assert.True(File.Exists(Folder + "/new/b"));
    }

    [Fact]
    public void Archives_are_unpacked_only_into_the_given_folder()
    {
        var archive = Archive(("sub/x.bin", "new"), (@"back\slash", "new"), ("empty/", ""));
        ZipHelper.UnZip(archive, Folder + "/out", overWrite: true);
        Assert.Equal("new", File.ReadAllText(Folder + "/out/back/slash"));
        Assert.True(Directory.Exists(Folder + "/out/empty"));

        // Without overWrite, existing files stay as they are.
        File.WriteAllText(Folder + "/out/sub/x.bin", "mine");
        ZipHelper.UnZip(archive, Folder + "/out/", overWrite: false);
        Assert.Equal("mine", File.ReadAllText(Folder + "/out/sub/x.bin"));

        // The paths of these entries lead out of the folder.
        string[] invalidPaths = ["../x", "/tmp/x", "a/../../x", @"..\x", "c:/x"];
        for (var i = 0; i < invalidPaths.Length; i++)
        {
            // The entry before the invalid one is unpacked.
            var invalidArchive = Archive(($"valid{i}", "stays"), (invalidPaths[i], ""));
            Assert.Throws<InvalidDataException>(() => ZipHelper.UnZip(invalidArchive, Folder + "/out", overWrite: true));
            Assert.True(File.Exists($"{Folder}/out/valid{i}"));
        }
        // No file was written beside the folder "out".
        Assert.Equal(["out"], Directory.GetFileSystemEntries(Folder).Select(path => Path.GetFileName(path)));
    }

    [Fact]
    public void Files_and_folders_are_packed_into_archives()
    {
        Directory.CreateDirectory(Folder + "/in/sub");
        File.WriteAllText(Folder + "/in/sub/a", "text");

        // The archive of a folder contains the paths below this folder.
        ZipHelper.ZipFileDirectory(Folder + "/in", Folder + "/all.zip");
        ZipHelper.UnZip(Folder + "/all.zip", Folder + "/out", overWrite: true);
        Assert.Equal("text", File.ReadAllText(Folder + "/out/sub/a"));

        // The archive of a single file contains only its name.
        ZipHelper.ZipFile(Folder + "/in/sub/a", Folder + "/one.zip");
        ZipHelper.UnZip(Folder + "/one.zip", Folder + "/out", overWrite: true);
        Assert.Equal("text", File.ReadAllText(Folder + "/out/a"));

        // The error message names the missing file.
        Assert.Contains("none", Assert.Throws<FileNotFoundException>(() => ZipHelper.ZipFile("none", Folder + "/none.zip")).Message);
    }

    [Fact]
    public void Hashes_are_correct_and_encrypted_texts_can_be_decrypted()
    {
        Assert.Equal("d41d8cd98f00b204e9800998ecf8427e", ZipHelper.GetMD5HashFromFile([]));     // The MD5 hash of empty data.

        // The cipher consists of a key with eight bytes and a vector. Only the first eight bytes of the vector are used.
        ZipHelper.Cipher = (Convert.ToBase64String("12345678"u8), Convert.ToBase64String("abcdefghijklmnop"u8));
        Assert.Equal("文本", ZipHelper.DecryptString(ZipHelper.EncryptString("文本")));
        ZipHelper.Cipher = ("", "");
    }

    /// <summary>Returns a zip archive with these entries.</summary>
    static byte[] Archive(params (string Name, string Text)[] entries)
    {
        var stream = new MemoryStream();
        using (var zip = new ZipArchive(stream, ZipArchiveMode.Create, leaveOpen: true))
        {
            foreach (var (name, text) in entries)
            {
                using var writer = new StreamWriter(zip.CreateEntry(name).Open());
                writer.Write(text);
            }
        }
        return stream.ToArray();
    }
}
