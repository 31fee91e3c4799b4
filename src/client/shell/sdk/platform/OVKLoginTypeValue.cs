namespace Trelm.Shell;

/// <summary>Whose account it is. The scripts get these names.</summary>
public enum OVKLoginTypeValue
{
    kOVKLoginTypeNone = -1,
    kOVKLoginTypeGuest,
    /// <summary>The maker's own account, by e-mail or phone.</summary>
    kOVKLoginTypeMovrin,
    kOVKLoginTypeFacebook,
    kOVKLoginTypeGameCenter,
    kOVKLoginTypeGooglePlus,
    kOVKLoginTypeWechat,
    kOVKLoginTypeQQ,
    kOVKLoginTypeAuto,
    kOVKLoginTypeVK,
    kOVKLoginTypeGoogle,
}
