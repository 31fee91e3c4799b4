using System.Text;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>The loading screen while the scripts start. Its bar never moves back unless it is forced to.</summary>
[Exposed]
public sealed class LoadingPanelCtrl : Component
{
    /// <summary>The code page of the characters that are drawn ahead, from the first to the last.</summary>
    const int ChineseCodePage = 936, FirstCharacter = 0xB0A1, LastCharacter = 0xB2DC;

    /// <summary>Where the bar stands when the game restarts.</summary>
    const float RestartProgress = 0.1f;

    public GameObject? CenterAnchor;
    public UIImage? LoadingProcess;
    public UILabel? LoadingText, LoadingTitle;

    /// <summary>Gives its font and size to the characters that are drawn ahead.</summary>
    [NotExposed] public UILabel? InitFontTexture;

    float m_processVal, m_targetProcessVal;
    bool m_autoAddProcess;

    public void SetProcessVal(float value)
    {
        if (value > m_processVal) ForceSetProcessVal(value);
    }

    public void ForceSetProcessVal(float value)
    {
        m_processVal = value;
        if (LoadingProcess.IsAlive()) LoadingProcess.fillAmount = value;
    }

    /// <summary>Goes on, but not beyond the target.</summary>
    public void AddProcessVal(float delta) => ForceSetProcessVal(MathF.Min(m_processVal + delta, m_targetProcessVal));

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

    /// <summary>Kept for the scripts.</summary>
    public void SetAutoAddProcess(bool flag) => m_autoAddProcess = flag;

    public void OnRestartGame()
    {
        SetActive(true);
        m_targetProcessVal = RestartProgress;
        ForceSetProcessVal(RestartProgress);
    }

    protected override void OnEnabled()
    {
        m_targetProcessVal = 0f;
        ForceSetProcessVal(0f);
        SetLoadingTitle("");
        m_autoAddProcess = false;
    }

    /// <summary>The first Chinese texts of the game come without a hitch.</summary>
    protected override void OnStarted()
    {
        if (InitFontTexture.IsAlive() && InitFontTexture.font is { } font)
            font.Warm(CommonCharacters(), (int)MathF.Round(InitFontTexture.fontSize * UIScreen.PixelsPerUnit(InitFontTexture)));
        LuaAssistantCommonUtil.SystemGc();
    }

    static string CommonCharacters()
    {
        var chinese = CodePagesEncodingProvider.Instance.GetEncoding(ChineseCodePage)!;
        var text = new StringBuilder();
        for (var code = FirstCharacter; code <= LastCharacter; code++)
            if ((code & 0xFF) is >= 0xA1 and <= 0xFE) text.Append(chinese.GetString([(byte)(code >> 8), (byte)code]));
        return text.ToString();
    }
}
