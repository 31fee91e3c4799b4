using System.Diagnostics.CodeAnalysis;
using Trelm.Battle;
using Trelm.Content;

namespace Trelm.UI;

/// <summary>Plays sounds by the path of their event, through pooled instances, as loud as the player has set.</summary>
[Exposed]
public sealed partial class AudioManager : Component, IUnitSounds
{
    const int None = -1, MusicOn = 1, EffectsOn = 2;
    const string SettingKey = "LocalUserSetting", TablePath = "assets/trelm/hotfixresources/sounds/sounds.asset";

    static readonly string[] effectBuses = ["bus:/Cutscenes", "bus:/SFX", "bus:/UI", "bus:/VO", "bus:/InterfaceReverb", "bus:/WorldReverb"];

    readonly Dictionary<string, EventProxy> m_cacheEvents = [];
    MusicPlayer? m_musicPlayer;

    /// <summary>Null before its set-up.</summary>
    public static AudioManager? Instance { get; private set; }

    /// <summary>Stands on the root of the widgets; null while there is none.</summary>
    public MusicPlayer? MusicPlayer
    {
        get
        {
            if (!m_musicPlayer.IsAlive() && Scenes.Find<ScreenRoot>() is { } root) m_musicPlayer = root.Object.GetOrAdd<MusicPlayer>();
            return m_musicPlayer;
        }
    }

    public void Setup()
    {
        Instance = this;
        BattleStage.Sounds = this;
        UITweenText.PlaySound = static (evt, place) => Instance?.Play3D(evt, place);
        Object.GetOrAdd<GroundListener>();
        ReloadBanks();
        LoadConfig();
    }

    /// <summary>Takes the sounds from the content, also after it was patched.</summary>
    [NotExposed] public void ReloadBanks() => Sound.Table = ResourcesMgr.Instance.Load<SoundTable>(TablePath, autoRef: true);

    /// <summary>Decodes the short sounds in the background: the first shots of a battle would hold up its frames.</summary>
    [NotExposed]
    public static Task LoadSounds()
    {
        var sounds = Sound.Table != null ? Sound.Table.Events : [];
        return Task.Run(() => sounds.ForEach(static sound => sound.Load()));
    }

    /// <summary>Applies the stored switches for music and effects; both are on while nothing is stored.</summary>
    public void LoadConfig()
    {
        var setting = KeyValueStore.GetInt(SettingKey, MusicOn | EffectsOn);
        SetBgmVolume((setting & MusicOn) != 0 ? 1f : 0f);
        SetSoundEffectVolume((setting & EffectsOn) != 0 ? 1f : 0f);
    }

    /// <summary>Scripts call it; the switches are stored by whoever changes them.</summary>
    public void SaveConfig() { }

    public void SetBgmVolume(float volume) => SoundBus.Get("bus:/Music").Volume = Maths.Clamp01(volume);

    public void SetSoundEffectVolume(float volume)
    {
        foreach (var bus in effectBuses) SoundBus.Get(bus).Volume = Maths.Clamp01(volume);
    }

    public void SetMute(bool muted) => SoundBus.Get(SoundBus.MasterPath).Muted = muted;

    /// <param name="isJustSwitch">At once; otherwise music that plays goes on, and the new one is what plays next.</param>
    public void SwitchMusic(string? path, bool isJustSwitch)
    {
        if (string.IsNullOrEmpty(path) || MusicPlayer is not { } music) return;
        music.Event = path;
        if (!isJustSwitch && music.IsPlaying()) return;
        music.Stop(false);
        music.Play();
    }

    public void SetMusicParameter(string name, float value) => MusicPlayer?.SetParameter(name, value);

    /// <summary>Starts a sound that has no place.</summary>
    /// <param name="volume">Not applied: the event has its own.</param>
    /// <returns>The number by which it is stopped, -1 where the event does not exist.</returns>
    public int Play2D(string evt, bool isLoop, float volume)
    {
        if (!TryTake(evt, out var pool, out var id)) return None;
        if (pool.Length == 0f) Log.Warning($"!!!!!!!!!{evt} need to be done!!!!!!!!!");
        pool.Start(id, isLoop);
        return id;
    }

    /// <summary>Starts a sound somewhere in the world.</summary>
    /// <param name="unitsCount">How many make it.</param>
    /// <param name="minDist">Not applied, like the other distance and the volume: the event has its own.</param>
    /// <returns>The number by which it is stopped, -1 where the event does not exist.</returns>
    public int Play3D(string evt, Vector3 position, int unitsCount = 1, bool isLoop = false, float minDist = 0f, float maxDist = 60f, float volume = 1f)
    {
        if (!TryTake(evt, out var pool, out var id)) return None;
        // it still has those of its last use
        pool[id].evt.SetParameter(TroopAudioMgr.UNIT_COUNT, unitsCount);
        pool[id].evt.Position = position;
        pool.Start(id, isLoop);
        return id;
    }

    public int Play3D(string evt, InstancedCombatUnit unit, bool isLoop) => Play3D(evt, unit.m_position, unit.uTypeCount, isLoop);

    public int Play3D(string evt, BaseUnit unit, bool isLoop) => Play3D(evt, unit._objPos, isLoop: isLoop);

    /// <summary>Plays a sound to its end, without a number.</summary>
    public void PlayOneShot(string path) => Sound.Play(path);

    public bool IsPlaying(string evt, int id) => Find(evt, id) is { available: false };

    /// <summary>Lets the sound fade; -1, for the caller to keep as its number.</summary>
    public int Stop(string evt, int id)
    {
        if (Find(evt, id) is not null) m_cacheEvents[evt].Stop(id);
        return None;
    }

    /// <summary>False where no sound has this number.</summary>
    public bool SetParameterValue(string evt, int id, string name, float value)
    {
        if (Find(evt, id) is not { } playing) return false;
        playing.evt.SetParameter(name, value);
        return true;
    }

    public void SetAudioPostion(string evt, int id, Vector3 position)
    {
        if (Find(evt, id) is { } playing) playing.evt.Position = position;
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
        if (Instance != this) return;
        Instance = null;
        BattleStage.Sounds = null;
    }

    bool TryTake(string evt, [NotNullWhen(true)] out EventProxy? pool, out int id)
    {
        id = None;
        if (!m_cacheEvents.TryGetValue(evt, out pool))
        {
            if (Sound.Find(evt) is not { } found)
            {
                Log.Error($"No sound is named '{evt}'.");
                return false;
            }
            m_cacheEvents[evt] = pool = new(found);
        }
        id = pool.Take();
        return true;
    }

    EventInstanceProxy? Find(string evt, int id) =>
        m_cacheEvents.TryGetValue(evt, out var pool) && (uint)id < (uint)pool.Count ? pool[id] : null;
}
