using Trelm.Battle;
using Trelm.Tools;
using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>Passes the switches of the scene on to <see cref="LightConfig"/>, the tool that tunes changes of the light.</summary>
sealed class LightsStage : Component
{
    /// <summary>The tool that changes the light.</summary>
    public LightConfig? lights;

    /// <summary>Switches that let the light change by itself, and that let it flash.</summary>
    public ToggleButton? runs, flashes;

    /// <summary>Selects how far the light has changed from the first light of the tool to the second one, from 0 to 1.</summary>
    public ValueSlider? slider;

    /// <summary>The label that shows the position of the slider in percent.</summary>
    public UILabel? share;

    protected override void OnCreated()
    {
        FastShadowManager.Existing?.SetRenderCamera(Camera.Main);
        lights!.IsClickOn(true);
    }

    protected override void OnFrame()
    {
        lights!.AutoManualSlider(runs!.value);
        lights.triggerCurve = flashes!.value;
        share!.text = $"{slider!.value * 100f:0} %";
    }

    protected override void OnLateFrame() => FastShadowManager.Existing?.UpdateShadow();
}
