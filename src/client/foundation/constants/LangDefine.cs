namespace Trelm.Foundation;

/// <summary>Language codes as the settings and the translated texts store them.</summary>
public static class LangDefine
{
    /// <summary>Simplified Chinese.</summary>
    public const string CHS = "CHS";

    /// <summary>Traditional Chinese.</summary>
    public const string CHT = "CHT";

    public const string ENG = "ENG";
    public const string FR = "FR";

    /// <summary>German.</summary>
    public const string GE = "GE";

    public const string RU = "RU";
    public const string ES = "ES";
    public const string IT = "IT";

    /// <summary>Vietnamese.</summary>
    public const string VI = "VI";

    /// <summary>Thai.</summary>
    public const string TH = "TH";
}
