using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>
/// Lets the letters of a label appear one after another: each letter moves, turns, grows and fades from a common start state to its place
/// in the text.
/// </summary>
public sealed class UILabelTweener : Component
{
    public enum AnimationLetterOrder { Forward, Reverse, Random }

    /// <summary>
    /// Settings of the animation: the order and timing of the letters, and the position, rotation, scale and alpha with which each letter
    /// starts.
    /// </summary>
    public sealed class AnimationProperties
    {
        /// <summary>The order in which the letters start to move.</summary>
        public AnimationLetterOrder animationOrder = AnimationLetterOrder.Random;

        /// <summary>
        /// How much the animations of two successive letters overlap: with 0 a letter starts when the one before has arrived, with 1 all
        /// letters move at the same time.
        /// </summary>
        public float overlap = 0.5f;

        /// <summary>True to give each letter a random start and end within the limits of <see cref="randomness"/>.</summary>
        public bool randomDurations;

        /// <summary>The latest start (X) and the earliest end (Y) of a letter's animation, as fractions of the whole duration.</summary>
        public Vector2 randomness = new(0.25f, 0.75f);

        /// <summary>Maximum random offset that is added to the start position of a letter, in each direction.</summary>
        public Vector2 offsetRange;

        /// <summary>Position of a letter at the start of its animation, relative to its place in the text.</summary>
        public Vector3 pos;

        /// <summary>Rotation of a letter at the start of its animation, in degrees.</summary>
        public Vector3 rot;

        /// <summary>Scale of a letter at the start of its animation.</summary>
        public Vector3 scale = Vector3.One;

        /// <summary>Alpha of a letter at the start of its animation.</summary>
        public float alpha = 1f;
    }

    /// <summary>Start and duration of one letter's animation in seconds, and the random offset of its start position.</summary>
    public struct LetterProperties
    {
        public float start, duration;
        public Vector2 offset;
    }

    /// <summary>Length of the whole animation, in seconds.</summary>
    public float duration = 1f;

    /// <summary>Time before the animation starts, in seconds.</summary>
    public float delay;

    public AnimationProperties animationProp = new();

    /// <summary>Maps the time of a letter's animation to the letter's progress. Both go from 0 to 1.</summary>
    public Curve animationCurve = Curve.Straight((0f, 0f), (1f, 1f));

    UILabel? mLabel;

    /// <summary>Indices of the letters, in the order in which they start to move.</summary>
    int[] mLetterOrder = [];

    /// <summary>The timing of each letter, by its index in the text.</summary>
    LetterProperties[] mLetter = [];

    /// <summary>Number of vertices for which the timing was chosen. A different number means that the label has another text.</summary>
    int mVertexCount = -1;

    /// <summary>Game time at which the animation starts.</summary>
    float mStart;

    /// <summary>Progress of the whole animation, from 0 to 1.</summary>
    float mFactor;
    bool mFinished;

    /// <summary>Chooses the order in which the letters move, and a random offset for the place from which each letter comes.</summary>
    public void SetLetterOrder(int letterCount)
    {
        mLetterOrder = new int[letterCount];
        mLetter = new LetterProperties[letterCount];
        var range = animationProp.offsetRange;
        var isReverse = animationProp.animationOrder == AnimationLetterOrder.Reverse;
        for (var i = 0; i < letterCount; i++)
        {
            var letter = isReverse ? letterCount - 1 - i : i;
            mLetterOrder[i] = letter;
            mLetter[letter].offset = new(RandomSource.Range(-range.X, range.X), RandomSource.Range(-range.Y, range.Y));
        }
        if (animationProp.animationOrder != AnimationLetterOrder.Random) return;

        // Shuffle the letters.
        for (var last = letterCount - 1; last > 0; last--)
        {
            var other = RandomSource.Range(0, last + 1);
            (mLetterOrder[last], mLetterOrder[other]) = (mLetterOrder[other], mLetterOrder[last]);
        }
    }

    /// <summary>Chooses when the animation of each letter starts and how long it takes, and stores both in mLetter.</summary>
    public void GetLetterDuration(int letterCount)
    {
        if (animationProp.randomDurations)
        {
            // As shares of the whole duration, randomness.X is the latest start of a letter, and randomness.Y its earliest end.
            foreach (ref var letter in mLetter.AsSpan())
            {
                letter.start = RandomSource.Range(0f, animationProp.randomness.X * duration);
                letter.duration = RandomSource.Range(animationProp.randomness.Y * duration, duration) - letter.start;
            }
            return;
        }
        // Each letter starts one step after the previous one. A step is measured in animations of one letter: with an overlap of 0.25, it
        // is 0.75. All letters together take as long as (letterCount - 1) * step + 1 animations, or letterCount * step + overlap.
        var step = 1f - animationProp.overlap;
        var letterDuration = duration / (letterCount * step + animationProp.overlap);
        for (var i = 0; i < letterCount; i++)
        {
            ref var letter = ref mLetter[mLetterOrder[i]];
            letter.start = i * step * letterDuration;
            letter.duration = letterDuration;
        }
    }

    /// <summary>Returns the average of some successive vertices.</summary>
    public static Vector3 GetCenter(ReadOnlySpan<Vector3> vertices, int first, int count)
    {
        var sum = Vector3.Zero;
        foreach (var vertex in vertices.Slice(first, count)) sum += vertex;
        return sum / count;
    }

    /// <summary>Converts a value from the range 0 to baseMax to the range 0 to limitMax.</summary>
    public static float ScaleRange(float value, float baseMax, float limitMax) => value * limitMax / baseMax;

    protected override void OnCreated() => mLabel = Get<UILabel>();

    /// <summary>Starts the animation from its beginning.</summary>
    protected override void OnEnabled()
    {
        if (mLabel.IsAlive()) mLabel.onFilled += OnPostFill;
        // With this value, OnPostFill chooses a new order and timing for the letters.
        mVertexCount = -1;
        mFinished = false;
        mFactor = 0f;
        mStart = Clock.GameTime + delay;
        mLabel?.FillAgain();
    }

    protected override void OnDisabled()
    {
        if (mLabel.IsAlive()) mLabel.onFilled -= OnPostFill;
    }

    protected override void OnFrame()
    {
        if (mFinished || Clock.GameTime < mStart) return;
        mFactor = duration > 0f ? MathF.Min(mFactor + Clock.Delta / duration, 1f) : 1f;
        mFinished = mFactor >= 1f;
        mLabel?.FillAgain();
    }

    /// <summary>
    /// Moves the vertices of each letter to their position at the current time. The label calls this after filling its quads.
    /// </summary>
    void OnPostFill(Widget widget, int offset, List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        var positions = CollectionsMarshal.AsSpan(verts)[offset..];
        var colors = CollectionsMarshal.AsSpan(cols)[offset..];
        // Each quad has four vertices. A letter has one quad, and one more for each copy in its shadow or outline.
        var letterCount = positions.Length / ((UILabel)widget).quadsPerCharacter / 4;
        if (letterCount == 0) return;
        // The label has another text, or the animation begins. Choose the order of the letters, and then their timing.
        if (mVertexCount != positions.Length)
        {
            mVertexCount = positions.Length;
            SetLetterOrder(letterCount);
            GetLetterDuration(letterCount);
        }

        var time = mFactor * duration;
        var startRotation = Rotation.Euler(animationProp.rot);
        // The alpha set below replaces that of the label. Include the alpha of its parent, so that the letters fade with their window.
        var parentAlpha = widget.parent is { } parent ? parent.GetShownAlpha() : 1f;
        for (var i = 0; i < letterCount; i++)
        {
            ref readonly var letter = ref mLetter[i];
            var passedShare = letter.duration > 0f ? Math.Clamp((time - letter.start) / letter.duration, 0f, 1f) : 1f;
            var progress = animationCurve.Evaluate(passedShare);
            var startPosition = animationProp.pos + new Vector3(letter.offset, 0f);
            var placement = Matrix.Place(
                startPosition * (1f - progress),
                Quaternion.Slerp(startRotation, Quaternion.Identity, progress),
                Vector3.Lerp(animationProp.scale, Vector3.One, progress));
            var alpha = Maths.LerpUnclamped(animationProp.alpha, 1f, progress) * parentAlpha;
            // A label with a shadow or an outline contains several copies of all its letters, one after another.
            for (var first = i * 4; first + 3 < positions.Length; first += letterCount * 4)
            {
                var center = GetCenter(positions, first, 4);
                for (var corner = first; corner < first + 4; corner++)
                {
                    positions[corner] = placement.Point(positions[corner] - center) + center;
                    colors[corner].A = alpha;
                }
            }
        }
    }
}
