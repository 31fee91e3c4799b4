using System.Runtime.InteropServices;
using Trelm.Foundation;
using Trelm.Shell;

namespace Trelm.Tests;

public sealed unsafe class OVKSDKTests : RunTest
{
    readonly List<nint> freed = [];
    readonly Action<nint> free = Utils.Free;

    public OVKSDKTests()
    {
        PlatformLibrary.Callbacks.Clear();
        OVKSDK.Connect(new("none", typeof(PlatformLibrary)));
        // all go at the end: another record could lie in the place of one that is gone
        Utils.Free = block =>
        {
            lock (freed) freed.Add(block);
        };
        OVKDispatcher.Create();
    }

    public override void Dispose()
    {
        Utils.Free = free;
        foreach (var block in freed.Distinct()) free(block);
        GameLoop.Step();
        OVKSDK.Connect(new("ovksdk", typeof(OvksdkStandIn)));
        base.Dispose();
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
            PlatformLibrary.Login(Record(new OVKError(1, 0, null)), Record(OVKSDK.kOVKLoginTypeModelPhone), "Zoë");
            // anything but 1 is a failure, and so is no record at all
            PlatformLibrary.Login(Record(new OVKError(2, OVKErrorCode.kOVKErrorCodeNetwork, "away")), 0, null);
            PlatformLibrary.Login(0, 0, null);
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
        Report(() => PlatformLibrary.Login(Record(new OVKError(1, 0, null)), Record(OVKSDK.kOVKLoginTypeModelGuest), "late"));
        Assert.Equal(5, freed.Count);
        OVKSDK.OnOVKLoginCompleted += Hear;
        GameLoop.Step();
        OVKSDK.OnOVKLoginCompleted -= Hear;
        Assert.Equal(3, heard.Count);
    }

    [Fact]
    public void Each_report_has_an_event_of_its_own()
    {
        var heard = new List<string>();
        void Switched(OVKError error, OVKLoginTypeModel type, string? uid, string? token) => heard.Add("switched to " + uid);
        void Linked(OVKError error, OVKLoginTypeModel type, string? uid, string? token) => heard.Add("linked " + uid);
        void Unread(int count) => heard.Add($"{count} unread");

        OVKSDK.OnOVKSwitchCompleted += Switched;
        OVKSDK.OnOVKBindCompleted += Linked;
        OVKSDK.OnOVKCSUnreadMsgReceived += Unread;
        Report(() =>
        {
            PlatformLibrary.Login(0, 0, "Ann", 1);
            PlatformLibrary.Login(0, 0, "Ben", 2);
            PlatformLibrary.Unread(3);
        });
        GameLoop.Step();
        OVKSDK.OnOVKSwitchCompleted -= Switched;
        OVKSDK.OnOVKBindCompleted -= Linked;
        OVKSDK.OnOVKCSUnreadMsgReceived -= Unread;
        Assert.Equal(["switched to Ann", "linked Ben", "3 unread"], heard);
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
        Report(() => PlatformLibrary.Friends(block, 2));
        GameLoop.Step();
        Assert.True(more);
        Assert.Equal([("a", "Ann", null, "a@b"), ("b", null, "url", null)], friends!.Select(friend => (friend.openId, friend.name, friend.avatar, friend.email)));
        Assert.Equal([block], freed);
        Report(() => PlatformLibrary.Friends(0, 0));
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
        Assert.Equal(["战", "a", "", "é", "end"], PlatformLibrary.Reported);
        OVKSDK.OVKReportToMovrin("none", null);
        Assert.Equal(["none", "no list"], PlatformLibrary.Reported);
        Assert.Null(OVKSDK.OVKGetIdfa());
        Assert.Contains("OVKVisitWeb", Assert.Throws<EntryPointNotFoundException>(() => OVKSDK.OVKVisitWeb("x")).Message);
        // a library that takes none of the callbacks still answers what it can
        OVKSDK.Connect(new("none", typeof(object)));
        Assert.Throws<EntryPointNotFoundException>(OVKSDK.OVKLogin);
    }

    [Theory]
    [InlineData("LogReport('event', 'a--b')", "event|a||b|end")]
    [InlineData("LogReport('event', '')", "event|no list")]
    [InlineData("ReportUA('event', 'token', 'a.b-c')", "event|token|a|b-c|end")]
    [InlineData("ReportUA('event', nil, nil)", "event|null|no list")]
    [InlineData("ShowCustomerServiceFAQ('unused', 'a-b')", "null|a|b|end")]
    [InlineData("ReportUAStartDownloadPatch()", "pack_request|null|StartDownloadPatch|end")]
    // the login token stays here
    [InlineData("ReportUAOVKSDKLoginSuc('uid', 'secret')", "openid_login|null|uid|end")]
    public void Scripts_write_lists_as_texts(string call, string reported)
    {
        using var scripts = new LuaState();
        ScriptBindings.Register(scripts.Classes);
        scripts.RunText("LuaAssistantMovrinSDKUtil." + call);
        Assert.Equal(reported, string.Join('|', PlatformLibrary.Reported));
    }

    [Fact]
    public void A_dot_shows_that_the_service_has_answered_until_it_is_opened()
    {
        Clock.Stepped = true;
        var service = new GameObject("service").Add<ServicePanelCtrl>(panel => (panel.serviceBtn, panel.redHintObj) = (new("button"), new("dot")));
        MovrinSDKUtil.OnOVKCSUnreadMsgResult(3);
        GameLoop.Step(0.6f);
        Assert.True(service.redHintObj!.ActiveSelf);
        MethodCalls.Notify(service.serviceBtn!, "OnClick");
        Assert.Equal(["null", "EnterGameYes", "end"], PlatformLibrary.Reported);
        GameLoop.Step(0.6f);
        Assert.False(service.redHintObj.ActiveSelf);
    }

    [Fact]
    public void A_measured_period_becomes_one_event()
    {
        var tracker = new PerformanceTracker();
        new OVKPerformanceReportor().Report(tracker, new("AUTO", tracker) { deltaTimeMean = 20f }, [new() { name = "battle", count = 3 }, new() { name = "ui", count = 1 }]);
        Assert.Equal(["AUTO", "Unknown", tracker.deviceModel, tracker.graphicsDeviceName, "battle[3],ui[1]", "50.00", "end"], PlatformLibrary.Reported);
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
}
