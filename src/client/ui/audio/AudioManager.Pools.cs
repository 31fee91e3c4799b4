namespace Trelm.UI;

public sealed partial class AudioManager
{
    /// <summary>A sound instance in a pool, which is used again each time its event plays.</summary>
    sealed class EventInstanceProxy(SoundInstance evt)
    {
        public readonly SoundInstance evt = evt;

        /// <summary>True while no caller uses this instance.</summary>
        public bool available = true;

        /// <summary>Seconds since the sound started. Negative for a loop, which plays until it is stopped.</summary>
        public float life;
    }

    /// <summary>The pool of instances of one sound event. The index of an instance in the list is the id that callers get.</summary>
    sealed class EventProxy(SoundEvent sound)
    {
        /// <summary>All instances that were created so far.</summary>
        readonly List<EventInstanceProxy> events = new(64);

        /// <summary>Ids of the instances that no caller uses.</summary>
        readonly Stack<int> frees = new(64);

        public int Count => events.Count;
        public float Length => sound.Length;
        public EventInstanceProxy this[int id] => events[id];

        /// <summary>Returns the id of an unused instance, and creates one if all are in use.</summary>
        public int Take()
        {
            if (!frees.TryPop(out var id))
            {
                id = events.Count;
                events.Add(new(sound.Create()));
            }
            events[id].available = false;
            return id;
        }

        /// <summary>Plays an instance once, or until it is stopped.</summary>
        public void Start(int id, bool isLoop)
        {
            events[id].life = isLoop ? -1f : 0f;
            events[id].evt.Start();
        }

        /// <summary>Stops an instance and returns it to the pool.</summary>
        public void Stop(int id)
        {
            events[id].evt.Stop();
            // An instance that is already in the pool must not be added to it twice.
            if (events[id].available) return;
            events[id].available = true;
            frees.Push(id);
        }

        /// <summary>Returns the instances that have played to their end to the pool. Called once per frame.</summary>
        public void Update(float seconds)
        {
            // PERF: Most of the time, all instances of an event are unused, and the loop is not needed.
            if (frees.Count == events.Count) return;
            for (var id = 0; id < events.Count; id++)
            {
                var playing = events[id];
                // A loop plays until it is stopped. Start() gives it a negative life.
                var isLoop = playing.life < 0f;
                if (playing.available || isLoop) continue;
                if (playing.life >= sound.Length) Stop(id);
                else playing.life += seconds;
            }
        }

        /// <summary>Stops all instances at once, without a fade.</summary>
        public void Clear()
        {
            foreach (var playing in events) playing.evt.Stop(fade: false);
        }
    }
}
