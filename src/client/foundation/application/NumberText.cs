using System.Globalization;

namespace Trelm.Foundation;

/// <summary>Writes large numbers in few characters, such as "10k". Digits that do not fit are cut off, not rounded.</summary>
public static class NumberText
{
    /// <summary>Fractions below this value are not shown. It is slightly below 0.1, because floating-point numbers are not exact.</summary>
    const float MinShownFraction = 0.099999f;

    /// <summary>Writes a number in the given language. The language is one of the codes in <see cref="LangDefine"/>.</summary>
    public static string Short(double value, string language) => language switch
    {
        LangDefine.CHS => Chinese(value, "万", "亿"),
        LangDefine.CHT => Chinese(value, "萬", "億"),
        _ => English(value),
    };

    /// <summary>Writes numbers from 10,000 on with one of the two given units, and smaller ones in full.</summary>
    static string Chinese(double value, string tenThousands, string hundredMillions) => value switch
    {
        >= 1e8 => ChineseDigits(value / 1e8) + hundredMillions,
        >= 1e4 => ChineseDigits(value / 1e4) + tenThousands,
        _ => Plain(value),
    };

    /// <summary>
    /// Writes thousands from 10,000 on, millions from 10 million on, and billions from one billion on. Smaller numbers are written in full.
    /// </summary>
    static string English(double value) => value switch
    {
        >= 1e9 => EnglishDigits(value / 1e9) + "b",
        >= 1e7 => EnglishDigits(value / 1e6) + "m",
        >= 1e4 => EnglishDigits(value / 1e3) + "k",
        _ => Plain(value),
    };

    /// <summary>
    /// Writes the number in front of a Chinese unit, with up to two decimals below 10, one below 100, and none above that.
    /// </summary>
    static string ChineseDigits(double value)
    {
        var decimals = value switch { >= 100 => 0, >= 10 => 1, _ => 2 };
        return Digits(Cut(value, decimals));
    }

    /// <summary>
    /// Writes the number in front of an English unit, with up to two decimals below 10, one below 100, and none above that. From 1000 on,
    /// commas separate the thousands.
    /// </summary>
    static string EnglishDigits(double value)
    {
        if (value >= 1000) return Math.Floor(value).ToString("#,##0", CultureInfo.InvariantCulture);
        if (value >= 100) return Digits(Cut(value, 0));

        // The second decimal of a number, such as 1.25, is the first decimal of its tenfold value, 12.5.
        var needsTwoDecimals = value < 10 && HasFirstDecimal(value * 10);
        if (needsTwoDecimals) return Digits(Cut(value, 2));
        return Digits(Cut(value, HasFirstDecimal(value) ? 1 : 0));
    }

    /// <summary>Returns true when the first decimal of a number is not zero.</summary>
    static bool HasFirstDecimal(double value) => value - Math.Floor(value) >= MinShownFraction;

    /// <summary>Cuts off all digits behind the given number of decimals, without rounding.</summary>
    static double Cut(double value, int decimals)
    {
        var scale = Math.Pow(10, decimals);
        // Round to six decimals before cutting: 2.01 * 100 falls just short of 201 and would become 200.
        return Math.Floor(Math.Round(value * scale, 6)) / scale;
    }

    static string Digits(double value) => value.ToString("0.##", CultureInfo.InvariantCulture);
    static string Plain(double value) => value.ToString(CultureInfo.InvariantCulture);
}
