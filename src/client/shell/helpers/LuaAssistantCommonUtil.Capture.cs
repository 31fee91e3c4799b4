using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>A picture of the screen, for blurred backgrounds.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>The last picture, until it is released.</summary>
    public static RenderTexture? screenshot;

    /// <summary>Takes the picture at the end of this frame and then calls back.</summary>
    public static void CaptureScreenCapture(Action? callBackBlur)
    {
        // the frame must be drawn, even where nobody looks at each
        Graphics.IsWatched = true;
        CoroutineManager.Instance?.Run(Capture());

        IEnumerator<Wait> Capture()
        {
            yield return Wait.EndOfFrame;
            RenderTexturePool.Instance.GetResource(ref screenshot, Screen.Width, Screen.Height, TextureFormat.Rgba32, 0, false);
            screenshot.Name = "[ScreenShot-RT]";
            Graphics.CopyActive(screenshot);
            callBackBlur?.Invoke();
        }
    }

    public static void ReleaseScreenCapture() => RenderTexturePool.Instance.Release(ref screenshot);
}
