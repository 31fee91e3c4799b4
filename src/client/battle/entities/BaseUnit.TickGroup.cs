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

        static int nextGroup;

        static TickGroup() => App.RunEnded += static () => nextGroup = 0;

        int group, calls;
        float time;

        public void Init()
        {
            (group, calls, time) = (nextGroup, 0, 0f);
            nextGroup = (nextGroup + 1) % GroupCount;
        }

        /// <param name="isForced">True when the unit has to be updated in this frame, because it is in view.</param>
        /// <param name="tickTime">Seconds since the last update, or 0 when there is none in this frame.</param>
        public bool Tick(float deltaTime, bool isForced, out float tickTime)
        {
            tickTime = 0f;
            time += deltaTime;
            var isItsTurn = calls == group;
            calls = (calls + 1) % GroupCount;
            if (!isForced && !isItsTurn) return false;
            (tickTime, time) = (time, 0f);
            return true;
        }
    }
}
