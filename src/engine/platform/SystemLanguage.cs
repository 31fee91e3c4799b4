namespace Trelm.Engine;

/// <summary>The language that the user has chosen for the operating system.</summary>
public enum SystemLanguage
{
    Unknown, Arabic, Chinese, ChineseSimplified, ChineseTraditional, English, French, German, Indonesian, Italian, Korean,
    Portuguese, Russian, Spanish, Thai, Turkish, Vietnamese,
}
