namespace Trelm.Engine;

/// <summary>The language in which the system speaks to its user.</summary>
public enum SystemLanguage
{
    Unknown, Arabic, Chinese, ChineseSimplified, ChineseTraditional, English, French, German, Indonesian, Italian, Korean,
    Portuguese, Russian, Spanish, Thai, Turkish, Vietnamese,
}
