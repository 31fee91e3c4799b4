namespace Trelm.Shell;

public enum OVKErrorCode
{
    kOVKErrorCodeCancel = -10,
    kOVKErrorCodeNetwork = -2,
    kOVKErrorCodeUnknown = -1,
    kOVKErrorCodeSuccess = 0,
}
