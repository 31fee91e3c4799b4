namespace Trelm.Shell;

/// <summary>Reasons why a request to the platform's library has failed.</summary>
public enum OVKErrorCode
{
    kOVKErrorCodeCancel = -10,
    kOVKErrorCodeNetwork = -2,
    kOVKErrorCodeUnknown = -1,
    kOVKErrorCodeSuccess = 0,
}
