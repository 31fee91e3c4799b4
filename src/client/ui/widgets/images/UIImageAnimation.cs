using System.Diagnostics.CodeAnalysis;

namespace Trelm.UI;

/// <summary>
/// Plays an animation on the image of its object. The frames are all pictures of the image's atlas whose names begin with
/// <see cref="namePrefix"/>, in the order of their names.
/// </summary>
[Exposed]
public sealed class UIImageAnimation : Component
{
    [NotExposed, Serialised("framesPerSecond")] public int mFPS = 30;
    [NotExposed, Serialised("namePrefix")] public string mPrefix = "";
    [NotExposed, Serialised("loop")] public bool mLoop = true;

    /// <summary>True to resize the image to the original size of each frame.</summary>
    [NotExposed, Serialised("snap")] public bool mSnap = true;

    /// <summary>The names of the frames.</summary>
    readonly List<string> mSpriteNames = [];
    UIImage? mSprite;

    /// <summary>Seconds for which the current frame has been shown.</summary>
    float mDelta;

    /// <summary>True while the animation is playing.</summary>
    bool mActive = true;

    /// <summary>Index of the current frame.</summary>
    public int frameIndex { get; set; }

    /// <summary>Number of frames.</summary>
    public int frames => mSpriteNames.Count;
    public int framesPerSecond { get => mFPS; set => mFPS = value; }
    public bool loop { get => mLoop; set => mLoop = value; }
    public bool snap { get => mSnap; set => mSnap = value; }
    public bool isPlaying => mActive;

    [AllowNull]
    public string namePrefix
    {
        get => mPrefix;
        set
        {
            value ??= "";
            if (mPrefix == value) return;
            mPrefix = value;
            RebuildSpriteList();
        }
    }

    /// <summary>Searches the frames in the atlas again.</summary>
    public void RebuildSpriteList()
    {
        if (!mSprite.IsAlive()) mSprite = Get<UIImage>();
        if (mSprite.IsAlive() && mSprite.atlas.IsAlive()) mSprite.atlas.GetNames(mPrefix, mSpriteNames);
        else mSpriteNames.Clear();
    }

    public void Play() => mActive = true;
    public void Pause() => mActive = false;

    /// <summary>Plays the animation from its first frame.</summary>
    public void ResetToBeginning()
    {
        mActive = true;
        frameIndex = 0;
        Show();
    }

    protected override void OnStarted() => RebuildSpriteList();

    /// <summary>Shows the next frame of the animation when its time has come, or skips frames if more time has passed.</summary>
    protected override void OnFrame()
    {
        if (!mActive || mSpriteNames.Count < 2 || mFPS <= 0 || !App.IsPlaying) return;
        // After a very long frame, continue as if only one second had passed.
        mDelta += MathF.Min(1f, Clock.UnscaledDelta);
        var frameTime = 1f / mFPS;
        while (mActive && mDelta > frameTime)
        {
            mDelta -= frameTime;
            frameIndex++;
            if (frameIndex >= mSpriteNames.Count)
            {
                frameIndex = 0;
                mActive = mLoop;
            }
            // When an animation without loop ends, it keeps showing its last picture.
            if (mActive) Show();
        }
    }

    /// <summary>Shows the current frame.</summary>
    void Show()
    {
        if (!mSprite.IsAlive() || frameIndex >= mSpriteNames.Count) return;
        mSprite.spriteName = mSpriteNames[frameIndex];
        if (mSnap) mSprite.MakePixelPerfect();
    }
}
