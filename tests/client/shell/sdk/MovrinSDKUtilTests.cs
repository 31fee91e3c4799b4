using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests how results of the platform's library reach the scripts.</summary>
public sealed class MovrinSDKUtilTests : ScriptedTest
{
    [Fact]
    public void Scripts_are_notified_of_account_events()
    {
        Run("""
            heard, LuaMainLoop = {}, {}
            local names = {
                'OnOVKSwitchSuccess', 'OnOVKSwitchFailed', 'OnOVKBindSuccess', 'OnOVKBindFailed', 'OnGetUnreadMsg', 'OnGetGoogleAid',
            }
            for _, name in ipairs(names) do
                LuaMainLoop[name] = function(...) heard[#heard + 1] = table.concat({ name, ... }, ' ') end
            end
            """);
        var success = new OVKError(success: 1, OVKErrorCode.kOVKErrorCodeSuccess, msg: null);
        MovrinSDKUtil.OnOVKSwitchResult(success, OVKSDK.kOVKLoginTypeModelGuest, "Ann", "token");
        // The default result stands for a failure.
        MovrinSDKUtil.OnOVKSwitchResult(default, default, null, null);
        MovrinSDKUtil.OnOVKBindResult(success, OVKSDK.kOVKLoginTypeModelFacebook, "Ann", "token");
        MovrinSDKUtil.OnOVKBindResult(default, default, null, null);
        MovrinSDKUtil.OnOVKCSUnreadMsgResult(2);
        MovrinSDKUtil.OnOVKGoogleAidResult(null);
        // Each function has received these values. Only OnOVKBindSuccess also gets the type of the login, as the name of an enum value. For
        // the record kOVKLoginTypeModelFacebook, this value is kOVKLoginTypeFacebook.
        // The advertising id, which is missing (null), becomes an empty text.
        Assert.Equal(
        [
            "OnOVKSwitchSuccess Ann token", "OnOVKSwitchFailed",
            "OnOVKBindSuccess Ann token kOVKLoginTypeFacebook", "OnOVKBindFailed",
            "OnGetUnreadMsg 2", "OnGetGoogleAid ",
        ], Run<string[]>("return heard"));

        // The client keeps the number of unread messages. Reset it for the next test.
        MovrinSDKUtil.ClearUnreadMsgCount();
    }
}
