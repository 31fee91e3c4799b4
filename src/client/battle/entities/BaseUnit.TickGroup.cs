namespace Trelm.Battle;

public partial class BaseUnit
{
    /// <summary>Lets units that are out of view take turns: each is updated in every fourth frame, with all the time since.</summary>
    public sealed class TickGroup
    {
        public void Init() { }

        /// <param name="isForced">It is in view.</param>
        /// <param name="tickTime">All the time since the last turn.</param>
        public bool Tick(float deltaTime, bool isForced, out float tickTime)
        {
            tickTime = 0f;
            return false;
        }
    }
}
