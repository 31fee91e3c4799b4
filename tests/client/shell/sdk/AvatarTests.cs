using System.Runtime.InteropServices;
using Trelm.Battle;
using Trelm.Sample.Server;
using Trelm.Scripts;
using Trelm.Shell;
using Trelm.UI;
using Cache = Trelm.Shell.MovrinImAvatarDownAssistantUtil;

namespace Trelm.Tests;

/// <summary>Tests the pictures of players, which are downloaded from the content server.</summary>
public sealed class AvatarTests : ContentFixture
{
    /// <summary>Id of the player whose picture is shown.</summary>
    const string PlayerId = "7";

    readonly MovrinImAvatar avatar;
    readonly UIImage image;

    /// <summary>Creates an image for the picture of a player, and puts a picture on the server.</summary>
    public AvatarTests()
    {
        var admin = EntityAdminUtil.Running = new();
        admin.Init();
        admin.luaMgr.luaState = new LuaState();
        admin.luaMgr.luaState.RunText("""
            -- The list has the id of a user for each download that has ended.
            loaded = {}
            luaEntityAdminInst = { HeadIconAvatarUtil = { OnDownloadImgCallback = function(uid) loaded[#loaded + 1] = uid end } }
            """);
        new GameObject("cache").Add<Cache>();
        var shown = new GameObject("avatar");
        image = shown.Add<UIImage>();
        avatar = shown.Add<MovrinImAvatar>();
        avatar.SetSaveUidPath(PlayerId);
        File.WriteAllBytes(In("served/face.png"), new Texture2D(3, 2).EncodePng());
    }

    /// <summary>Ids of the users for whom the scripts were told that a download has ended.</summary>
    static string[] Loaded => LuaMgr.Running!.luaState!.RunText<string[]>("return loaded");

    /// <summary>Downloads a picture and waits until the download has ended.</summary>
    void Download(string url)
    {
        var before = Loaded.Length;
        avatar.SetDownImgUrl(url);
        avatar.StartDownloadImg();
        RunUntil(() => Loaded.Length > before);
    }

    [Fact]
    public void Failed_download_keeps_the_stored_picture()
    {
        // Nothing is shown before the first download.
        avatar.StartLoadTextureAndSet();
        Assert.Null(image.mainTexture);

        // The picture on the server is 3 pixels wide.
        Download(Server.Url + "/face.png");
        avatar.StartLoadTextureAndSet();
        Assert.Equal(3, image.mainTexture!.Width);

        // A new address removes the picture from memory, because its file may change. After the failed download, it is read from the old
        // file again.
        Download(Server.Url + "/none.png");
        // The scripts have been told that both downloads for this player have ended.
        Assert.Equal([PlayerId, PlayerId], Loaded);
        Assert.False(Cache.CheckHasTextureByUid(PlayerId));
        avatar.StartLoadTextureAndSet();
        Assert.True(Cache.CheckHasTextureByUid(PlayerId));

        // Too large pictures are rejected, because a small file from another player could unpack to gigabytes. The login page of a public
        // network is no picture at all. In both cases, the picture is removed from memory, but its old file is kept and can be loaded
        // again.
        File.WriteAllBytes(In("served/vast.png"), new Texture2D(MovrinImAvatar.MaxSide + 1, 1).EncodePng());
        File.WriteAllText(In("served/login.png"), "<html>Welcome to our network!</html>");
        foreach (var rejected in (string[])["vast", "login"])
        {
            Download($"{Server.Url}/{rejected}.png");
            Assert.False(Cache.CheckHasTextureByUid(PlayerId));
            avatar.StartLoadTextureAndSet();
            Assert.True(Cache.CheckHasTextureByUid(PlayerId));
        }

        // The player chooses a picture of the game again.
        var own = new Texture2D(1, 1);
        avatar.SetDefaultTexture(own);
        Assert.Same(own, image.mainTexture);
    }

    [Fact]
    public void Large_picture_is_reduced_when_it_is_loaded()
    {
        var large = new Texture2D(2048, 1024);
        var pixels = MemoryMarshal.Cast<byte, uint>(large.Pixels);
        // The picture has black and white stripes, each one pixel wide, which become grey when the picture is reduced. A square of 64 x 64
        // pixels in the corner at the bottom left is red.
        for (var i = 0; i < pixels.Length; i++) pixels[i] = (i & 1) == 0 ? 0xFF000000 : 0xFFFFFFFF;
        for (var y = 0; y < 64; y++) pixels.Slice(y * 2048, 64).Fill(0xFF0000FF);
        File.WriteAllBytes(In("served/large.png"), large.EncodePng());
        Download(Server.Url + "/large.png");
        avatar.StartLoadTextureAndSet();
        // The longer side is reduced to 256 pixels, which is an eighth.
        var shown = (Texture2D)image.mainTexture!;
        Assert.Equal((2048 / 8, 1024 / 8, Color.Red), (shown.Width, shown.Height, shown.GetPixel(2, 2)));
        // Outside of the red square, the black and white stripes have become grey.
        Assert.InRange(shown.GetPixel(200, 100).R, 0.45f, 0.55f);
    }

    [Fact]
    public void At_most_three_pictures_download_at_once_and_unsafe_ids_are_rejected()
    {
        // The first three ids cannot be folder names, so nothing is requested for them. The next three downloads stall, and all further
        // ones have to wait. Player 5 is requested twice, which must not cause an error.
        Server.Faults.Set("/face.png", Fault.Stall, times: 3);
        string[] uids = ["../1", "a/b", "a\\b", "1", "2", "3", "4", "5", "5"];
        foreach (var uid in uids) Cache.StartDown(uid, Server.Url + "/face.png");
        RunUntil(() => Server.Requests.Count == 3);
        for (var i = 0; i < 20; i++) GameLoop.Step();
        Assert.Equal(3, Server.Requests.Count);
        Assert.Empty(Loaded);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]      // The file was downloaded in an earlier run.
    public void Unused_picture_is_unloaded_after_half_a_minute(bool isOld)
    {
        Download(Server.Url + "/face.png");
        if (isOld)
        {
            EngineObject.DestroyNow(Cache.Instance!.Object);
            new GameObject("next run").Add<Cache>();
        }
        // While an image shows the picture, it stays loaded.
        avatar.StartLoadTextureAndSet();
        Pass(seconds: 40);
        Assert.True(Cache.CheckHasTextureByUid(PlayerId));

        // The picture was shown once, but is released twice. It stays loaded for 30 seconds, and is unloaded one second later.
        avatar.UnloadIconTexture();
        avatar.UnloadIconTexture();
        Pass(seconds: 30);
        Assert.True(Cache.CheckHasTextureByUid(PlayerId));
        Pass(seconds: 1);
        Assert.False(Cache.CheckHasTextureByUid(PlayerId));

        // A destroyed image also releases its picture.
        avatar.StartLoadTextureAndSet();
        EngineObject.DestroyNow(avatar.Object);
        Pass(seconds: 31);
        Assert.False(Cache.CheckHasTextureByUid(PlayerId));

        // Runs frames of one second. The pictures are checked once in each of them.
        static void Pass(int seconds)
        {
            for (var i = 0; i < seconds; i++) GameLoop.Step(1f);
        }
    }
}
