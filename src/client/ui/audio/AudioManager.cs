using Trelm.Content;

namespace Trelm.UI;

/// <summary>Plays sounds by the path of their event, through pooled instances, as loud as the player has set.</summary>
[Exposed]
public sealed class AudioManager : Component
{
    const int None = -1, MusicOn = 1, EffectsOn = 2;
    const string SettingKey = "LocalUserSetting", TablePath = "assets/trelm/hotfixresources/sounds/sounds.asset";

    static readonly string[] effectBuses = ["bus:/Cutscenes", "bus:/SFX", "bus:/UI", "bus:/VO", "bus:/InterfaceReverb", "bus:/WorldReverb"];

    readonly Dictionary<string, EventProxy> m_cacheEvents = [];

    /// <summary>Null before its set-up.</summary>
    public static AudioManager? Instance { get; private set; }

    public void Setup()
    {
        Instance = this;
        ReloadBanks();
        LoadConfig();
    }

    /// <summary>Takes the sounds from the content, also after it was patched.</summary>
    [NotExposed] public void ReloadBanks() => Sound.Table = ResourcesMgr.Instance.Load<SoundTable>(TablePath, autoRef: true);

    /// <summary>Applies the stored switches for music and effects; both are on while nothing is stored.</summary>
    public void LoadConfig()
    {
        var setting = KeyValueStore.GetInt(SettingKey, MusicOn | EffectsOn);
        SetBgmVolume((setting & MusicOn) != 0 ? 1f : 0f);
        SetSoundEffectVolume((setting & EffectsOn) != 0 ? 1f : 0f);
    }

    public void SetBgmVolume(float volume) => SoundBus.Get("bus:/Music").Volume = Maths.Clamp01(volume);

    public void SetSoundEffectVolume(float volume)
    {
        foreach (var bus in effectBuses) SoundBus.Get(bus).Volume = Maths.Clamp01(volume);
    }

    public void SetMute(bool muted) => SoundBus.Get(SoundBus.MasterPath).Muted = muted;

    /// <summary>Starts a sound that has no place.</summary>
    /// <param name="volume">Not applied: the event has its own.</param>
    /// <returns>The number by which it is stopped, -1 where the event does not exist.</returns>
    public int Play2D(string evt, bool isLoop, float volume)
    {
        if (!m_cacheEvents.TryGetValue(evt, out var pool))
        {
            if (Sound.Find(evt) is not { } found)
            {
                Log.Error($"No sound is named '{evt}'.");
                return None;
            }
            m_cacheEvents[evt] = pool = new(found);
        }
        var id = pool.Take();
        pool.Start(id, isLoop);
        return id;
    }

    public bool IsPlaying(string evt, int id) => Find(evt, id) is { available: false };

    /// <summary>Lets the sound fade; -1, for the caller to keep as its number.</summary>
    public int Stop(string evt, int id)
    {
        if (Find(evt, id) is not null) m_cacheEvents[evt].Stop(id);
        return None;
    }

    /// <summary>Stops every sound and lets go of it; numbers given out mean nothing any more.</summary>
    public void ClearAll()
    {
        foreach (var pool in m_cacheEvents.Values) pool.Clear();
        m_cacheEvents.Clear();
    }

    protected override void OnFrame()
    {
        foreach (var pool in m_cacheEvents.Values) pool.Update(Clock.Delta);
    }

    protected override void OnDestroyed()
    {
        ClearAll();
        if (Instance == this) Instance = null;
    }

    EventInstanceProxy? Find(string evt, int id) =>
        m_cacheEvents.TryGetValue(evt, out var pool) && (uint)id < (uint)pool.Count ? pool[id] : null;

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
