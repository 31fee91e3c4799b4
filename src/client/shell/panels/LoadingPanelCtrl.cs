using System.Text;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>
/// The loading screen that is visible while the scripts start. Only the methods with "Force" in their name can move its progress bar back.
/// </summary>
[Exposed]
public sealed class LoadingPanelCtrl : Component
{
    /// <summary>
    /// Number of the text encoding GBK. It lists the common Chinese characters one after another, so a range of its codes selects the
    /// characters that are drawn in advance.
    /// </summary>
    const int ChineseCodePage = 936;

    /// <summary>The first and the last of the characters that are drawn in advance, as two bytes in GBK.</summary>
    const int FirstCharacter = 0xB0A1, LastCharacter = 0xB2DC;

    /// <summary>Progress that the bar shows at the beginning of a restart.</summary>
    const float RestartProgress = 0.1f;

    public GameObject? CenterAnchor;
    public UIImage? LoadingProcess;
    public UILabel? LoadingText, LoadingTitle;

    /// <summary>The label whose font and size are used to draw characters in advance.</summary>
    [NotExposed] public UILabel? InitFontTexture;

    /// <summary>Progress that the bar shows, from 0 to 1.</summary>
    float m_processVal;

    /// <summary>Progress up to which <see cref="AddProcessVal"/> may fill the bar, from 0 to 1.</summary>
    float m_targetProcessVal;

    /// <summary>Stored for the scripts, but has no effect.</summary>
    bool m_autoAddProcess;

    /// <summary>Moves the bar forward to this progress. A smaller value than the current one has no effect.</summary>
    public void SetProcessVal(float value)
    {
        if (value > m_processVal) ForceSetProcessVal(value);
    }

    public void ForceSetProcessVal(float value)
    {
        m_processVal = value;
        if (LoadingProcess.IsAlive()) LoadingProcess.fillAmount = value;
    }

    /// <summary>Increases the progress, but not beyond the target progress.</summary>
    public void AddProcessVal(float delta) => ForceSetProcessVal(MathF.Min(m_processVal + delta, m_targetProcessVal));

    /// <summary>Raises the target progress. <see cref="AddProcessVal"/> fills the bar only up to this value.</summary>
    /// <param name="value">Progress from 0 to 1. A smaller value than the current one has no effect.</param>
    public void SetTargetProcessVal(float value) => m_targetProcessVal = MathF.Max(value, m_targetProcessVal);
    public void ForceSetTargetProcessVal(float value) => m_targetProcessVal = value;
    public void AddTargetProcessVal(float delta) => m_targetProcessVal = Maths.Clamp01(m_targetProcessVal + delta);

    public void SetLoadingTitle(string? text)
    {
        if (LoadingTitle.IsAlive()) LoadingTitle.text = text ?? "";
    }

    public void SetActive(bool isActive)
    {
        if (Object.IsAlive()) Object.SetActive(isActive);
    }

    /// <summary>Only stores the value. The method exists because scripts may call it.</summary>
    public void SetAutoAddProcess(bool flag) => m_autoAddProcess = flag;

    public void OnRestartGame()
    {
        SetActive(true);
        m_targetProcessVal = RestartProgress;
        ForceSetProcessVal(RestartProgress);
    }

    /// <summary>Resets the panel each time it is shown.</summary>
    protected override void OnEnabled()
    {
        m_targetProcessVal = 0f;
        ForceSetProcessVal(0f);
        SetLoadingTitle("");
        m_autoAddProcess = false;
    }

    /// <summary>Draws common Chinese characters in advance, so that the first texts of the game appear without a delay.</summary>
    protected override void OnStarted()
    {
        if (InitFontTexture.IsAlive() && InitFontTexture.font is { } font)
        {
            var fontPixels = (int)MathF.Round(InitFontTexture.fontSize * UIScreen.PixelsPerUnit(InitFontTexture));
            font.PreloadGlyphs(CharactersToPreload(), fontPixels);
        }
        // The player has to wait anyway, so this is a good time for a garbage collection.
        LuaAssistantCommonUtil.SystemGc();
    }

    /// <summary>Returns the Chinese characters from <see cref="FirstCharacter"/> to <see cref="LastCharacter"/>.</summary>
    static string CharactersToPreload()
    {
        var encoding = CodePagesEncodingProvider.Instance.GetEncoding(ChineseCodePage)!;
        var characters = new StringBuilder();
        for (var code = FirstCharacter; code <= LastCharacter; code++)
        {
            var firstByte = (byte)(code >> 8);
            var secondByte = (byte)code;
            // The codes of these characters have gaps: the second byte always lies between A1 and FE.
            var isCharacter = secondByte is >= 0xA1 and <= 0xFE;
            if (isCharacter) characters.Append(encoding.GetString([firstByte, secondByte]));
        }
        return characters.ToString();
    }
}
