using Trelm.Battle;
using Trelm.Tools;
using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>Passes the switches of the scene on to <see cref="LightConfig"/>, the tool that tunes changes of the light.</summary>
sealed class LightsStage : Component
{
    /// <summary>The tool that changes the light.</summary>
    public LightConfig? lights;

    /// <summary>Switches for the automatic change and for the flashes.</summary>
    public ToggleButton? runs, flashes;

    /// <summary>Selects the progress of the change.</summary>
    public ValueSlider? slider;

    /// <summary>The label that shows the progress.</summary>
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
