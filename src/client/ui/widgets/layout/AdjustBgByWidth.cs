namespace Trelm.UI;

/// <summary>Scales a background picture so that it covers the whole window at any aspect ratio.</summary>
public sealed class AdjustBgByWidth : Component
{
    const float ReferenceAspect = 16f / 9f, PictureAspect = 2436f / 1125f;

    static float g_scale;
    static int scaledFor = -1;

    int shownFor = -1;

    protected override void OnCreated() => Scale();

    protected override void OnFrame()
    {
        if (shownFor != UIScreen.Version) Scale();
    }

    void Scale()
    {
        if (scaledFor != UIScreen.Version || g_scale <= 0.001f)
        {
            var aspect = UIScreen.Size.Y / UIScreen.Size.X;
            g_scale = MathF.Max(aspect / ReferenceAspect, 1f) * PictureAspect / aspect;
        }
        shownFor = scaledFor = UIScreen.Version;
        Transform.LocalScale = new(g_scale);
    }
}
