namespace Trelm.Shell;

/// <summary>Accounts and services of the platform.</summary>
public static class MovrinSDKUtil
{
    public static void InitMovrinSDK() { }
    public static bool IsPC() => true;
    public static void StartLogin() { }
    public static void OvkStartTermsV2ViewConfirm() { }
}
