using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Trelm.Shell;

namespace Trelm.Tests;

public sealed unsafe class OVKSDKTests : IDisposable
{
    readonly List<nint> freed = [];
    readonly Action<nint> free = Utils.Free;

    public OVKSDKTests()
    {
        MainThread.Claim();
        Library.Callbacks.Clear();
        OVKSDK.Connect(new("none", typeof(Library)));
        Utils.Free = block =>
        {
            lock (freed) freed.Add(block);
            free(block);
        };
        OVKDispatcher.Create();
    }

    public void Dispose()
    {
        Utils.Free = free;
        GameLoop.Step();
        OVKSDK.Connect(new("ovksdk", typeof(OvksdkStandIn)));
        Scenes.Clear();
    }

    [Fact]
    public void Events_come_to_the_main_thread_in_order_and_each_record_is_freed_once()
    {
        var heard = new List<string>();
        void Hear(OVKError error, OVKLoginTypeModel type, string? uid, string? token) =>
            heard.Add($"{error.IsSuccess} {error.code} {error.msg} {type.authTypeValue} {uid} {MainThread.IsCurrent}");

        OVKSDK.OnOVKLoginCompleted += Hear;
        Report(() =>
        {
            Library.Login(Record(new OVKError(1, 0, null)), Record(OVKSDK.kOVKLoginTypeModelPhone), "Zoë");
            // anything but 1 is a failure, and so is no record at all
            Library.Login(Record(new OVKError(2, OVKErrorCode.kOVKErrorCodeNetwork, "away")), 0, null);
            Library.Login(0, 0, null);
        });
        Assert.Equal(3, freed.Distinct().Count());
        Assert.Equal(3, freed.Count);
        Assert.Empty(heard);
        GameLoop.Step();
        Assert.Equal(
        [
            "True kOVKErrorCodeSuccess  kOVKAuthTypeMobile Zoë True", "False kOVKErrorCodeNetwork away kOVKAuthTypeEmail  True", "False kOVKErrorCodeSuccess  kOVKAuthTypeEmail  True",
        ], heard);

        OVKSDK.OnOVKLoginCompleted -= Hear;
        Report(() => Library.Login(Record(new OVKError(1, 0, null)), Record(OVKSDK.kOVKLoginTypeModelGuest), "late"));
        Assert.Equal(5, freed.Count);
        OVKSDK.OnOVKLoginCompleted += Hear;
        GameLoop.Step();
        OVKSDK.OnOVKLoginCompleted -= Hear;
        Assert.Equal(3, heard.Count);
    }

    [Fact]
    public void Friends_lie_one_after_another_in_a_single_block()
    {
        OVKThirdPartyInfo[]? friends = null;
        var more = false;
        void Hear(OVKError error, int page, bool hasNext, OVKThirdPartyInfo[]? infos) => (friends, more) = (infos, hasNext);

        OVKSDK.OnOVKFbFriendsQueryCompleted += Hear;
        var block = (nint)NativeMemory.Alloc(80);
        Marshal.StructureToPtr(new OVKThirdPartyInfo { openId = "a", gender = OVKGender.kOVKGenderMale, name = "Ann", email = "a@b" }, block, false);
        Marshal.StructureToPtr(new OVKThirdPartyInfo { openId = "b", avatar = "url" }, block + 40, false);
        Report(() => Library.Friends(block, 2));
        GameLoop.Step();
        Assert.True(more);
        Assert.Equal([("a", "Ann", null, "a@b"), ("b", null, "url", null)], friends!.Select(friend => (friend.openId, friend.name, friend.avatar, friend.email)));
        Assert.Equal([block], freed);
        Report(() => Library.Friends(0, 0));
        GameLoop.Step();
        OVKSDK.OnOVKFbFriendsQueryCompleted -= Hear;
        Assert.Null(friends);
    }

    [Fact]
    public void A_failing_action_holds_the_rest_up_for_one_frame()
    {
        var done = new List<int>();
        OVKDispatcher.AddAction(() =>
        {
            OVKDispatcher.AddAction(() => done.Add(3));
            done.Add(1);
        });
        OVKDispatcher.AddAction(() => done.Add(2));
        GameLoop.Step();
        Assert.Equal([1, 2, 3], done);

        OVKDispatcher.AddAction(() => throw new InvalidOperationException("wanted"));
        OVKDispatcher.AddAction(() => done.Add(4));
        GameLoop.Step();
        Assert.Equal(3, done.Count);
        GameLoop.Step();
        Assert.Equal([1, 2, 3, 4], done);
    }

    [Fact]
    public void Texts_go_out_as_lists_and_a_missing_entry_is_named()
    {
        OVKSDK.OVKReportToMovrin("战", ["a", "", "é"]);
        Assert.Equal(["战", "a", "", "é"], Library.Reported);
        OVKSDK.OVKReportToMovrin("none", null);
        Assert.Equal(["none"], Library.Reported);
        Assert.Null(OVKSDK.OVKGetIdfa());
        Assert.Contains("OVKVisitWeb", Assert.Throws<EntryPointNotFoundException>(() => OVKSDK.OVKVisitWeb("x")).Message);
    }

    static nint Record<T>(T record) where T : struct
    {
        var block = (nint)NativeMemory.Alloc((nuint)Marshal.SizeOf<T>());
        Marshal.StructureToPtr(record, block, false);
        return block;
    }

    static void Report(Action call)
    {
        var thread = new Thread(() => call());
        thread.Start();
        thread.Join();
    }

    /// <summary>A library that does nothing but remember.</summary>
    static class Library
    {
        public static readonly List<nint> Callbacks = [];
        public static string[] Reported = [];

        public static void Login(nint error, nint type, string? uid)
        {
            using var texts = new NativeTexts();
            ((delegate* unmanaged[Cdecl]<nint, nint, nint, nint, void>)Callbacks[0])(error, type, texts.Copy(uid), 0);
        }

        public static void Friends(nint block, int count) => ((delegate* unmanaged[Cdecl]<nint, int, int, nint, int, void>)Callbacks[8])(0, 1, 7, block, count);

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterLoginCallback(nint callback) => Callbacks.Add(callback);
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterSwitchCallback(nint callback) => Callbacks.Add(callback);
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterBindCallback(nint callback) => Callbacks.Add(callback);
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterRegionCallback(nint callback) => Callbacks.Add(callback);
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterIdentifyCallback(nint callback) => Callbacks.Add(callback);
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterLanchUrlCallback(nint callback) => Callbacks.Add(callback);
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterCSUnreadMsgCallback(nint callback) => Callbacks.Add(callback);
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterFbAppInviteCallback(nint callback) => Callbacks.Add(callback);
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterFbFriendsCallback(nint callback) => Callbacks.Add(callback);
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterGoogleAidRequestCallback(nint callback) => Callbacks.Add(callback);
        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static void OVKRegisterUserConfirmCallback(nint callback) => Callbacks.Add(callback);

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])] static nint OVKGetIdfa() => 0;

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void OVKReportToMovrin(nint name, nint args, int count)
        {
            Reported = new string[count + 1];
            Reported[0] = Marshal.PtrToStringUTF8(name)!;
            for (var i = 0; i < count; i++) Reported[i + 1] = Marshal.PtrToStringUTF8(Marshal.ReadIntPtr(args, i * nint.Size))!;
            // the list ends with a null besides its count
            if (args != 0 && Marshal.ReadIntPtr(args, count * nint.Size) != 0) Reported = [];
        }
    }
}
