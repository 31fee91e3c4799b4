using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Shows an officer on an image of the user interface, drawn by a camera of its own.</summary>
public sealed class OfficerRenderTexture : Component
{
    [Exposed] public Camera? renderCam;
    [Exposed] public UIImage? officer;
    public TextureFormat formatRT = TextureFormat.Rgba32;

    /// <summary>True while the image is set again after each rendering of the camera.</summary>
    bool _startSet;

    /// <summary>The render target of the camera, which has the size of the image.</summary>
    RenderTexture? _cameraRt;

    /// <summary>Shows the camera's render target on the image.</summary>
    [Exposed]
    public void SaveRenderTexture()
    {
        if (officer.IsAlive()) officer.mainTexture = renderCam.IsAlive() ? renderCam.Target : null;
    }

    /// <summary>Makes the image show the camera's render target from the next rendering on.</summary>
    [Exposed] public void StartSetRenderTexture() => _startSet = true;

    /// <summary>Clears the image, and stops showing the camera's render target.</summary>
    [Exposed]
    public void StopSetRenderTexture()
    {
        _startSet = false;
        if (officer.IsAlive()) officer.mainTexture = null;
    }

    /// <summary>Clears the camera's render target.</summary>
    [Exposed]
    public void ClearOutRenderTexture()
    {
        if (renderCam.IsAlive() && renderCam.Target is { } target) Pictures.Empty(target);
    }

    /// <summary>Lets the camera draw to a texture that has the size of the image.</summary>
    protected override void OnStarted()
    {
        if (!officer.IsAlive() || !renderCam.IsAlive()) return;
        var width = Math.Max(1, officer.width);
        var height = Math.Max(1, officer.height);
        RenderTexturePool.Instance.GetResource(ref _cameraRt, width, height, formatRT, d: RenderTexturePool.NoDepthBuffer, mipmap: false);
        _cameraRt.Name = "[Officer-RT]";
        renderCam.Target = _cameraRt;
    }

    protected override void OnEnabled() => Camera.AfterRender += OnRendered;
    protected override void OnDisabled() => Camera.AfterRender -= OnRendered;
    protected override void OnDestroyed() => RenderTexturePool.Instance.Destroy(ref _cameraRt);

    void OnRendered(Camera camera)
    {
        if (_startSet && camera == renderCam) SaveRenderTexture();
    }
}
