using Trelm.Battle;
using Trelm.Tools;
using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>Passes the switches of the scene on to <see cref="LightConfig"/>, the tool that tunes changes of the light.</summary>
sealed class LightsStage : Component
{
    public LightConfig? lights;
    public ToggleButton? runs, flashes;
    public ValueSlider? slider;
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
