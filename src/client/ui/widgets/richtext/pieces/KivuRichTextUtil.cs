namespace Trelm.UI;

/// <summary>Functions for the widgets that rich texts are made of.</summary>
public static class KivuRichTextUtil
{
    /// <summary>Frames per second of an animation whose markup does not set a rate.</summary>
    const int DefaultRate = 30;

    static readonly List<Widget> s_widgetsBuffer = [];

    /// <summary>Sets the same depth for all widgets on an object and below it.</summary>
    public static void AdjustDepth(GameObject? text, int depth)
    {
        if (text == null) return;
        s_widgetsBuffer.Clear();
        text.GetAllBelow(s_widgetsBuffer, includeInactive: true);
        foreach (var widget in s_widgetsBuffer) widget.depth = depth;
    }

    /// <summary>
    /// Plays an animation on an image. The name is "atlas.prefix", and the frames are all pictures whose names begin with the prefix.
    /// </summary>
    /// <param name="imageCount">Not used: all pictures whose names begin with the same prefix belong to the animation.</param>
    public static void CreateAnimationImage(GameObject? image, string imageName, uint imageCount, float framesPerSecond)
    {
        if (image == null) return;
        var dot = imageName.LastIndexOf('.');
        if (dot < 0)
        {
            Log.Error("[KivuRichTextUtil]Error to get animation image prefix : " + imageName);
            return;
        }
        image.Add<UIImageAnimation>(animation =>
        {
            animation.namePrefix = imageName[(dot + 1)..];
            animation.loop = true;
            animation.framesPerSecond = framesPerSecond > 0f ? (int)framesPerSecond : DefaultRate;
        });
    }

    /// <summary>Removes the animation from an image.</summary>
    public static void DestroyAnimationImage(GameObject? image)
    {
        if (image != null) EngineObject.DestroyNow(image.Get<UIImageAnimation>());
    }
}
