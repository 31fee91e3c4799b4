namespace Trelm.Battle;

/// <summary>Switches shadow maps off while the camera on the same object draws.</summary>
public sealed class ShadowToggle : Component
{
    /// <summary>True when shadow maps were on before the camera began to draw.</summary>
    bool preShadowState;

    protected override void OnEnabled()
    {
        Camera.BeforeRender += SwitchOff;
        Camera.AfterRender += Restore;
    }

    protected override void OnDisabled()
    {
        Camera.BeforeRender -= SwitchOff;
        Camera.AfterRender -= Restore;
    }

    void SwitchOff(Camera camera)
    {
        if (camera.Object != Object || FastShadowManager.Existing is not { } shadows) return;
        preShadowState = shadows.areShadowMapsOn;
        shadows.areShadowMapsOn = false;
    }

    void Restore(Camera camera)
    {
        if (camera.Object == Object && FastShadowManager.Existing is { } shadows) shadows.areShadowMapsOn = preShadowState;
    }
}
