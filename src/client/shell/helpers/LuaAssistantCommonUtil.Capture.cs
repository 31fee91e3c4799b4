using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>This part of the class takes screenshots, which are used for blurred backgrounds.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>The latest screenshot, or null after its release.</summary>
    public static RenderTexture? screenshot;

    /// <summary>Takes a screenshot at the end of this frame, stores it in <see cref="screenshot"/>, and then runs the callback.</summary>
    public static void CaptureScreenCapture(Action? callBackBlur)
    {
        // Drawing to the screen may be switched off to save time. Switch it on, because a screenshot needs a drawn frame.
        Graphics.IsWatched = true;
        CoroutineManager.Instance?.Run(Capture());

        IEnumerator<Wait> Capture()
        {
            yield return Wait.EndOfFrame;
            RenderTexturePool.Instance.GetResource(
                ref screenshot, Screen.Width, Screen.Height, TextureFormat.Rgba32, d: RenderTexturePool.NoDepthBuffer, mipmap: false);
            screenshot.Name = "[ScreenShot-RT]";
            Graphics.CopyActive(screenshot);
            callBackBlur?.Invoke();
        }
    }

    public static void ReleaseScreenCapture() => RenderTexturePool.Instance.Release(ref screenshot);
}
