namespace Trelm.UI;

/// <summary>
/// Plays an animation on the object's atlas picture. The frames are all pictures of the atlas whose names start with the prefix, in the
/// order of their names.
/// </summary>
public sealed class PictureAnimation : Component
{
    public string namePrefix = "";
    public bool loop = true;
    public int framesPerSecond = 30;

    readonly List<string> names = [];
    AtlasPicture? sprite;
    float time;
    int shownFrame;

    /// <summary>Plays the animation from its first frame.</summary>
    public void ResetToBeginning()
    {
        Enabled = true;
        time = 0f;
        Show(0);
    }

    protected override void OnStarted()
    {
        sprite = Get<AtlasPicture>();
        if (!sprite.IsAlive() || !sprite.atlas.IsAlive()) return;
        sprite.atlas.GetNames(namePrefix, names);
        Show(0);
    }

    /// <summary>Shows the frame for the current time.</summary>
    protected override void OnFrame()
    {
        if (names.Count < 2 || framesPerSecond <= 0) return;
        time += Clock.Delta;
        var next = (int)(time * framesPerSecond);
        if (!loop && next >= names.Count)
        {
            // The animation has ended. Keep showing its last frame.
            Show(names.Count - 1);
            Enabled = false;
            return;
        }
        // In a loop, the number of the frame grows beyond the number of pictures. Show() then starts over with the first picture.
        if (next != shownFrame) Show(next);
    }

    void Show(int frame)
    {
        shownFrame = frame;
        if (names.Count > 0 && sprite.IsAlive()) sprite.spriteName = names[frame % names.Count];
    }
}
