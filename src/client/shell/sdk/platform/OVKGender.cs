namespace Trelm.Shell;

/// <summary>The gender that a friend has stated in another service.</summary>
public enum OVKGender
{
    kOVKGenderUnknown,
    kOVKGenderFemale,
    kOVKGenderMale,
}
