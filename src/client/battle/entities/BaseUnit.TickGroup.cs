namespace Trelm.Battle;

public partial class BaseUnit
{
    /// <summary>
    /// Reduces the work for units that are out of view: each of them is updated only in every fourth frame, with the time since its last
    /// update.
    /// </summary>
    public sealed class TickGroup
    {
        const int GroupCount = 4;

        /// <summary>The group of the next unit. Units are distributed evenly, so that each frame updates a quarter of them.</summary>
        static int nextGroup;

        static TickGroup() => App.RunEnded += static () => nextGroup = 0;

        /// <summary>The frame of the cycle in which this unit is updated, from 0 to 3.</summary>
        int group;

        /// <summary>The current frame of the cycle.</summary>
        int frameInCycle;
        float timeSinceUpdate;

        public void Init()
        {
            group = nextGroup;
            frameInCycle = 0;
            timeSinceUpdate = 0f;
            nextGroup = (nextGroup + 1) % GroupCount;
        }

        /// <summary>
        /// Counts a frame. Returns true when the unit has to be updated in this frame. This is so in every fourth frame, and while
        /// <paramref name="isForced"/> is true.
        /// </summary>
        /// <param name="isForced">True while the unit is in view.</param>
        /// <param name="tickTime">Seconds since the last update, or 0 when there is none in this frame.</param>
        public bool Tick(float deltaTime, bool isForced, out float tickTime)
        {
            tickTime = 0f;
            timeSinceUpdate += deltaTime;
            var isTurnOfGroup = frameInCycle == group;
            frameInCycle = (frameInCycle + 1) % GroupCount;
            if (!isForced && !isTurnOfGroup) return false;
            tickTime = timeSinceUpdate;
            timeSinceUpdate = 0f;
            return true;
        }
    }
}
