namespace Trelm.Shell;

/// <summary>The service to which the player's account belongs. The scripts receive these names as text.</summary>
public enum OVKLoginTypeValue
{
    kOVKLoginTypeNone = -1,
    kOVKLoginTypeGuest,
    /// <summary>An account of the game's publisher, with an e-mail address or phone number.</summary>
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
