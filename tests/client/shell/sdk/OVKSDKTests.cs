using System.Runtime.InteropServices;
using Trelm.Foundation;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests the connection with the platform's native library, for which <see cref="PlatformLibrary"/> stands in.</summary>
public sealed unsafe class OVKSDKTests : RunTest
{
    static readonly OVKError success = new(success: 1, OVKErrorCode.kOVKErrorCodeSuccess, msg: null);

    /// <summary>Addresses of the memory blocks that the client has freed.</summary>
    readonly List<nint> freed = [];

    readonly Action<nint> free = Utils.Free;

    /// <summary>Connects the client with the stand-in for the library, and records which memory the client frees.</summary>
    public OVKSDKTests()
    {
        PlatformLibrary.Callbacks.Clear();
        OVKSDK.Connect(new("none", typeof(PlatformLibrary)));
        // Only store the addresses that the client frees, and free all blocks after the test. Otherwise a new record could get the address
        // of a freed one, and the test could not tell them apart.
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
    public void Events_are_raised_on_the_main_thread_and_each_record_is_freed_once()
    {
        var heard = new List<string>();
        void Hear(OVKError error, OVKLoginTypeModel type, string? uid, string? token) =>
            heard.Add($"{error.IsSuccess} {error.code} {error.msg} {type.authTypeValue} {uid} {MainThread.IsCurrent}");

        OVKSDK.OnOVKLoginCompleted += Hear;
        Report(() =>
        {
            // The library reports three logins. The arguments are the result, the type of the account, and its id. The first two are
            // records in native memory, or 0 for a missing record.
            PlatformLibrary.ReportAccount(Record(success), Record(OVKSDK.kOVKLoginTypeModelPhone), "Zoë");
            // The result is a success only if its first value is 1. A missing record counts as a failure, too.
            PlatformLibrary.ReportAccount(Record(new OVKError(success: 2, OVKErrorCode.kOVKErrorCodeNetwork, "away")), 0, null);
            PlatformLibrary.ReportAccount(0, 0, null);
        });
        // The first login has two records, and the second one has one. No record is freed twice.
        Assert.Equal(3, freed.Distinct().Count());
        Assert.Equal(3, freed.Count);

        // The events are raised in the next frame. The last word of each line is True on the main thread. A missing type counts as a login
        // by e-mail. A missing result is a failure, but its error code is 0, which has the name kOVKErrorCodeSuccess.
        Assert.Empty(heard);
        GameLoop.Step();
        Assert.Equal(
        [
            "True kOVKErrorCodeSuccess  kOVKAuthTypeMobile Zoë True",
            "False kOVKErrorCodeNetwork away kOVKAuthTypeEmail  True",
            "False kOVKErrorCodeSuccess  kOVKAuthTypeEmail  True",
        ], heard);

        // Without a subscriber at the time of the call, the event is dropped, but its two records are freed.
        OVKSDK.OnOVKLoginCompleted -= Hear;
        Report(() => PlatformLibrary.ReportAccount(Record(success), Record(OVKSDK.kOVKLoginTypeModelGuest), "late"));
        Assert.Equal(3 + 2, freed.Count);
        OVKSDK.OnOVKLoginCompleted += Hear;
        GameLoop.Step();
        OVKSDK.OnOVKLoginCompleted -= Hear;
        Assert.Equal(3, heard.Count);
    }

    [Fact]
    public void Each_callback_raises_its_own_event()
    {
        var heard = new List<string>();
        void Switched(OVKError error, OVKLoginTypeModel type, string? uid, string? token) => heard.Add("switched to " + uid);
        void Linked(OVKError error, OVKLoginTypeModel type, string? uid, string? token) => heard.Add("linked " + uid);
        void Unread(int count) => heard.Add($"{count} unread");

        OVKSDK.OnOVKSwitchCompleted += Switched;
        OVKSDK.OnOVKBindCompleted += Linked;
        OVKSDK.OnOVKCSUnreadMsgReceived += Unread;
        // The library calls the callbacks for a change of account, for a linked account, and for unread messages. The first two can pass a
        // result and the type of the account, which are missing here (0).
        Report(() =>
        {
            PlatformLibrary.ReportAccount(error: 0, type: 0, "Ann", PlatformLibrary.SwitchCallback);
            PlatformLibrary.ReportAccount(error: 0, type: 0, "Ben", PlatformLibrary.BindCallback);
            PlatformLibrary.ReportUnread(3);
        });
        GameLoop.Step();
        OVKSDK.OnOVKSwitchCompleted -= Switched;
        OVKSDK.OnOVKBindCompleted -= Linked;
        OVKSDK.OnOVKCSUnreadMsgReceived -= Unread;
        Assert.Equal(["switched to Ann", "linked Ben", "3 unread"], heard);
    }

    [Fact]
    public void Friends_are_read_from_one_block_of_memory()
    {
        OVKThirdPartyInfo[]? friends = null;
        var hasMorePages = false;
        void Hear(OVKError error, int page, bool hasNext, OVKThirdPartyInfo[]? infos)
        {
            friends = infos;
            hasMorePages = hasNext;
        }

        OVKSDK.OnOVKFbFriendsQueryCompleted += Hear;
        // The library passes all records in one block of memory. Each record has 40 bytes: 8 for each of its five fields.
        const int RecordSize = 40;
        var block = (nint)NativeMemory.Alloc(2 * RecordSize);
        var ann = new OVKThirdPartyInfo { openId = "a", gender = OVKGender.kOVKGenderMale, name = "Ann", email = "a@b" };
        Marshal.StructureToPtr(ann, block, fDeleteOld: false);
        Marshal.StructureToPtr(new OVKThirdPartyInfo { openId = "b", avatar = "url" }, block + RecordSize, fDeleteOld: false);
        // Any other number than 0 means that more pages of friends follow.
        Report(() => PlatformLibrary.ReportFriends(block, count: 2, hasNext: 7));
        GameLoop.Step();
        Assert.True(hasMorePages);
        var values = friends!.Select(friend => (friend.openId, friend.name, friend.avatar, friend.email));
        Assert.Equal([("a", "Ann", null, "a@b"), ("b", null, "url", null)], values);
        // The client has copied the records and freed their memory.
        Assert.Equal([block], freed);

        // Without friends, the event gets null.
        Report(() => PlatformLibrary.ReportFriends(0, count: 0, hasNext: 7));
        GameLoop.Step();
        OVKSDK.OnOVKFbFriendsQueryCompleted -= Hear;
        Assert.Null(friends);
    }

    [Fact]
    public void Failing_action_delays_the_others_by_one_frame()
    {
        // An action that is added by another one also runs in this frame, after the waiting ones.
        var done = new List<int>();
        OVKDispatcher.AddAction(() =>
        {
            OVKDispatcher.AddAction(() => done.Add(3));
            done.Add(1);
        });
        OVKDispatcher.AddAction(() => done.Add(2));
        GameLoop.Step();
        Assert.Equal([1, 2, 3], done);

        // After the exception, action 4 waits for the next frame.
        OVKDispatcher.AddAction(() => throw new InvalidOperationException("wanted"));
        OVKDispatcher.AddAction(() => done.Add(4));
        GameLoop.Step();
        Assert.Equal(3, done.Count);
        GameLoop.Step();
        Assert.Equal([1, 2, 3, 4], done);
    }

    [Fact]
    public void Lists_of_texts_reach_the_library_and_missing_functions_are_named()
    {
        // The library notes the end of a list as "end", and a missing list as "no list".
        OVKSDK.OVKReportToMovrin("战", ["a", "", "é"]);
        Assert.Equal(["战", "a", "", "é", "end"], PlatformLibrary.Reported);
        OVKSDK.OVKReportToMovrin("none", null);
        Assert.Equal(["none", "no list"], PlatformLibrary.Reported);

        // This library has no advertising id. It returns a null pointer, which becomes null.
        Assert.Null(OVKSDK.OVKGetIdfa());

        // The library of this test does not have this function, so the exception names it.
        Assert.Contains("OVKVisitWeb", Assert.Throws<EntryPointNotFoundException>(() => OVKSDK.OVKVisitWeb("x")).Message);
        // Connect to a library without any functions. The class can still be used, and a call only fails because its own function is
        // missing.
        OVKSDK.Connect(new("none", typeof(object)));
        Assert.Throws<EntryPointNotFoundException>(OVKSDK.OVKLogin);
    }

    /// <param name="call">Call of a script, which passes a list as one text with separators.</param>
    /// <param name="reported">
    /// The arguments that the library receives, separated by "|". The end of a list is noted as "end", and a missing list as "no list".
    /// </param>
    [Theory]
    [InlineData("LogReport('event', 'a--b')", "event|a||b|end")]
    [InlineData("LogReport('event', '')", "event|no list")]
    [InlineData("ReportUA('event', 'token', 'a.b-c')", "event|token|a|b-c|end")]
    [InlineData("ReportUA('event', nil, nil)", "event|null|no list")]
    [InlineData("ShowCustomerServiceFAQ('unused', 'a-b')", "null|a|b|end")]
    [InlineData("ReportUAStartDownloadPatch()", "pack_request|null|StartDownloadPatch|end")]
    // The login token is not passed on.
    [InlineData("ReportUAOVKSDKLoginSuc('uid', 'secret')", "openid_login|null|uid|end")]
    public void Scripts_pass_lists_as_texts_with_separators(string call, string reported)
    {
        using var scripts = new LuaState();
        ScriptBindings.Register(scripts.Classes);
        scripts.RunText("LuaAssistantMovrinSDKUtil." + call);
        Assert.Equal(reported, string.Join('|', PlatformLibrary.Reported));
    }

    [Fact]
    public void Red_dot_shows_unread_messages_until_the_customer_service_is_opened()
    {
        // The panel checks the number of unread messages every half second. So let time pass only with the frames.
        Clock.Stepped = true;
        var service = new GameObject("service").Add<ServicePanelCtrl>(panel =>
        {
            panel.serviceBtn = new("button");
            panel.redHintObj = new("dot");
        });
        MovrinSDKUtil.OnOVKCSUnreadMsgResult(3);
        GameLoop.Step(0.6f);
        Assert.True(service.redHintObj!.ActiveSelf);
        MethodCalls.Notify(service.serviceBtn!, "OnClick");
        // The customer service gets no information about the player (null), and a list with one tag, which tells where in the game the
        // player needs help. The library notes the end of the list as "end".
        Assert.Equal(["null", "EnterGameYes", "end"], PlatformLibrary.Reported);
        GameLoop.Step(0.6f);
        Assert.False(service.redHintObj.ActiveSelf);
    }

    [Fact]
    public void Measured_period_is_reported_as_one_event()
    {
        var tracker = new PerformanceTracker();
        // The frames of this period took 20 ms on average, which is reported as 50 frames per second.
        var period = new PerformanceTracker.TrackerData("AUTO", tracker) { deltaTimeMean = 20f };
        new OVKPerformanceReportor().Report(tracker, period, [new() { name = "battle", count = 3 }, new() { name = "ui", count = 1 }]);
        // The version is unknown, because no game runs in this test. The library notes the end of the list as "end".
        string[] expected = ["AUTO", "Unknown", tracker.deviceModel, tracker.graphicsDeviceName, "battle[3],ui[1]", "50.00", "end"];
        Assert.Equal(expected, PlatformLibrary.Reported);
    }

    /// <summary>Copies a record to native memory, which the client frees.</summary>
    static nint Record<T>(T record) where T : struct
    {
        var block = (nint)NativeMemory.Alloc((nuint)Marshal.SizeOf<T>());
        Marshal.StructureToPtr(record, block, fDeleteOld: false);
        return block;
    }

    /// <summary>Calls the client from another thread, as the library does.</summary>
    static void Report(Action call)
    {
        var thread = new Thread(() => call());
        thread.Start();
        thread.Join();
    }
}
