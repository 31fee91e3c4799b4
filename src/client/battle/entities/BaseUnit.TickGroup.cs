namespace Trelm.Battle;

public partial class BaseUnit
{
    /// <summary>Lets units that are out of view take turns: each is updated in every fourth frame, with all the time since.</summary>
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

        /// <param name="isForced">It is in view.</param>
        /// <param name="tickTime">All the time since the last turn.</param>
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
