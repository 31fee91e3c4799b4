namespace Trelm.Shell;

/// <summary>How an account of the game's publisher was confirmed: by e-mail or by phone.</summary>
public enum OVKAuthTypeValue
{
    kOVKAuthTypeNone = -1,
    kOVKAuthTypeEmail,
    kOVKAuthTypeMobile,
}
