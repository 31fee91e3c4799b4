namespace Trelm.UI;

public sealed partial class AudioManager
{
    /// <summary>One playing of an event, used again and again.</summary>
    sealed class EventInstanceProxy(SoundInstance evt)
    {
        public readonly SoundInstance evt = evt;
        public bool available = true;

        /// <summary>Seconds played; negative for a loop, which only a stop ends.</summary>
        public float life;
    }

    /// <summary>All instances of one event; their places in the list are the numbers given out.</summary>
    sealed class EventProxy(SoundEvent sound)
    {
        readonly List<EventInstanceProxy> events = new(64);
        readonly Stack<int> frees = new(64);

        public int Count => events.Count;
        public float Length => sound.Length;
        public EventInstanceProxy this[int id] => events[id];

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

        public void Start(int id, bool isLoop)
        {
            events[id].life = isLoop ? -1f : 0f;
            events[id].evt.Start();
        }

        public void Stop(int id)
        {
            events[id].evt.Stop();
            if (events[id].available) return;
            events[id].available = true;
            frees.Push(id);
        }

        public void Update(float seconds)
        {
            // most of the time nothing of an event plays
            if (frees.Count == events.Count) return;
            for (var id = 0; id < events.Count; id++)
            {
                var playing = events[id];
                if (playing.available || playing.life < 0f) continue;
                if (playing.life >= sound.Length) Stop(id);
                else playing.life += seconds;
            }
        }

        public void Clear()
        {
            foreach (var playing in events) playing.evt.Stop(fade: false);
        }
    }
}
