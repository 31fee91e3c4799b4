namespace Trelm.Shell;

public enum OVKAuthTypeValue
{
    kOVKAuthTypeNone = -1,
    kOVKAuthTypeEmail,
    kOVKAuthTypeMobile,
}
