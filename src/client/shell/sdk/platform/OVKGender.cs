namespace Trelm.Shell;

public enum OVKGender
{
    kOVKGenderUnknown,
    kOVKGenderFemale,
    kOVKGenderMale,
}
