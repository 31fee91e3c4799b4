using System.Diagnostics.CodeAnalysis;
using Trelm.Battle;
using Trelm.Content;

namespace Trelm.UI;

/// <summary>
/// Plays sounds by the path of their event, and applies the player's sound settings. The sound instances come from a pool for each event.
/// </summary>
[Exposed]
public sealed partial class AudioManager : Component, IUnitSounds
{
    /// <summary>The id that stands for no sound.</summary>
    const int None = -1;

    /// <summary>Bits of the stored setting.</summary>
    const int MusicOn = 1, EffectsOn = 2;

    /// <summary>Key of the player's stored sound settings.</summary>
    const string SettingKey = "LocalUserSetting";

    const string TablePath = "assets/trelm/hotfixresources/sounds/sounds.asset";

    /// <summary>The groups of sounds, apart from music, whose volume is set together.</summary>
    static readonly string[] effectBuses = ["bus:/Cutscenes", "bus:/SFX", "bus:/UI", "bus:/VO", "bus:/InterfaceReverb", "bus:/WorldReverb"];

    /// <summary>The pools of sound instances, by the path of their event.</summary>
    readonly Dictionary<string, EventProxy> m_cacheEvents = [];
    MusicPlayer? m_musicPlayer;

    /// <summary>The running instance, or null before <see cref="Setup"/>.</summary>
    public static AudioManager? Instance { get; private set; }

    /// <summary>
    /// Plays the background music. The music player is a component of the user interface's root
    /// object, and null while there is no such object.
    /// </summary>
    public MusicPlayer? MusicPlayer
    {
        get
        {
            if (m_musicPlayer.IsAlive()) return m_musicPlayer;
            if (Scenes.Find<ScreenRoot>() is { } root) m_musicPlayer = root.Object.GetOrAdd<MusicPlayer>();
            return m_musicPlayer;
        }
        // Scripts may assign a music player. Ignore it, because the client always uses the one of the root object.
        set { }
    }

    /// <summary>Makes this component the running instance, and loads the sounds and the player's settings.</summary>
    public void Setup()
    {
        Instance = this;
        BattleStage.Sounds = this;
        UITweenText.PlaySound = static (evt, place) => Instance?.Play3D(evt, place);
        Object.GetOrAdd<GroundListener>();
        ReloadBanks();
        LoadConfig();
    }

    /// <summary>Loads the table of all sounds from the content. Has to be called again after an update of the content.</summary>
    [NotExposed] public void ReloadBanks() => Sound.Table = ResourcesMgr.Instance.Load<SoundTable>(TablePath, autoRef: true);

    /// <summary>
    /// Decodes all short sounds in the background. Otherwise, decoding them with the first shots of a battle would delay its frames.
    /// </summary>
    [NotExposed]
    public static Task LoadSounds()
    {
        var sounds = Sound.Table != null ? Sound.Table.Events : [];
        return Task.Run(() => sounds.ForEach(static sound => sound.Load()));
    }

    /// <summary>Switches music and effects on or off as stored. When nothing is stored, music and effects are on.</summary>
    public void LoadConfig()
    {
        var setting = KeyValueStore.GetInt(SettingKey, MusicOn | EffectsOn);
        SetBgmVolume((setting & MusicOn) != 0 ? 1f : 0f);
        SetSoundEffectVolume((setting & EffectsOn) != 0 ? 1f : 0f);
    }

    /// <summary>Does nothing, and exists only because scripts call it. The code that changes a setting also stores it.</summary>
    public void SaveConfig() { }

    /// <summary>Sets the volume of the background music, from 0 to 1.</summary>
    public void SetBgmVolume(float volume) => SoundBus.Get("bus:/Music").Volume = Maths.Clamp01(volume);

    /// <summary>Sets the volume of all sounds except the background music, from 0 to 1.</summary>
    public void SetSoundEffectVolume(float volume)
    {
        foreach (var bus in effectBuses) SoundBus.Get(bus).Volume = Maths.Clamp01(volume);
    }

    public void SetMute(bool muted) => SoundBus.Get(SoundBus.MasterPath).Muted = muted;

    /// <summary>Changes the background music.</summary>
    /// <param name="isJustSwitch">
    /// True to start the new music at once. Otherwise, music that is playing continues, and the new music is used the next time.
    /// </param>
    public void SwitchMusic(string? path, bool isJustSwitch)
    {
        if (string.IsNullOrEmpty(path) || MusicPlayer is not { } music) return;
        music.Event = path;
        if (!isJustSwitch && music.IsPlaying()) return;
        music.Stop(forget: false);
        music.Play();
    }

    public void SetMusicParameter(string name, float value) => MusicPlayer?.SetParameter(name, value);

    /// <summary>Starts a sound that has no position in the world.</summary>
    /// <param name="volume">Not used, because the event defines its volume.</param>
    /// <returns>Id for stopping the sound, or -1 when the event does not exist.</returns>
    public int Play2D(string evt, bool isLoop, float volume)
    {
        if (!TryTake(evt, out var pool, out var id)) return None;
        // The table can list sounds that have not been recorded yet. They have no length.
        if (pool.Length == 0f) Log.Warning($"!!!!!!!!!{evt} need to be done!!!!!!!!!");
        pool.Start(id, isLoop);
        return id;
    }

    /// <summary>Starts a sound at a position in the world.</summary>
    /// <param name="unitsCount">Number of units that make the sound together.</param>
    /// <param name="minDist">
    /// Not used, like <paramref name="maxDist"/> and <paramref name="volume"/>, because the event defines these values.
    /// </param>
    /// <returns>Id for stopping the sound, or -1 when the event does not exist.</returns>
    public int Play3D(
        string evt, Vector3 position, int unitsCount = 1, bool isLoop = false, float minDist = 0f, float maxDist = 60f, float volume = 1f)
    {
        if (!TryTake(evt, out var pool, out var id)) return None;
        // An instance from the pool still has the number of units and the position of its last use, so set both each time.
        pool[id].evt.SetParameter(TroopAudioMgr.UNIT_COUNT, unitsCount);
        pool[id].evt.Position = position;
        pool.Start(id, isLoop);
        return id;
    }

    /// <summary>
    /// Starts one shared sound for all figures of the same kind in a troop, at the position of the given figure. Returns the id for
    /// stopping the sound, or -1 when the event does not exist.
    /// </summary>
    public int Play3D(string evt, InstancedCombatUnit unit, bool isLoop) => Play3D(evt, unit.m_position, unit.uTypeCount, isLoop);

    /// <summary>
    /// Starts a sound at a troop or a building. Returns the id for stopping the sound, or -1 when the event does not exist.
    /// </summary>
    public int Play3D(string evt, BaseUnit unit, bool isLoop) => Play3D(evt, unit._objPos, isLoop: isLoop);

    /// <summary>Plays a sound once, to its end. The sound has no id, so it cannot be stopped or moved.</summary>
    public void PlayOneShot(string path) => Sound.Play(path);

    /// <summary>Returns true while the sound with this id has neither ended nor been stopped.</summary>
    public bool IsPlaying(string? evt, int id) => Find(evt, id) is { available: false };

    /// <summary>Fades out a sound. Always returns -1, which callers store as their new id to mark that nothing plays.</summary>
    public int Stop(string? evt, int id)
    {
        if (Find(evt, id) is not null) m_cacheEvents[evt!].Stop(id);
        return None;
    }

    /// <summary>Sets a parameter of a sound. Returns false when there is no sound with this id.</summary>
    public bool SetParameterValue(string? evt, int id, string name, float value)
    {
        if (Find(evt, id) is not { } playing) return false;
        playing.evt.SetParameter(name, value);
        return true;
    }

    public void SetAudioPostion(string? evt, int id, Vector3 position)
    {
        if (Find(evt, id) is { } playing) playing.evt.Position = position;
    }

    /// <summary>Stops all sounds and removes their pools. The ids that callers still have become invalid.</summary>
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

    /// <summary>Takes an unused instance of a sound from its pool. Returns false when the event does not exist.</summary>
    bool TryTake(string evt, [NotNullWhen(true)] out EventProxy? pool, out int id)
    {
        id = None;
        if (!m_cacheEvents.TryGetValue(evt, out pool))
        {
            if (Sound.Find(evt) is not { } soundEvent)
            {
                Log.Error($"No sound is named '{evt}'.");
                return false;
            }
            pool = new(soundEvent);
            m_cacheEvents[evt] = pool;
        }
        id = pool.Take();
        return true;
    }

    /// <summary>Returns the sound instance with this id, or null when there is none.</summary>
    /// <param name="evt">Path of the sound. It is null for a script that has not played a sound yet.</param>
    EventInstanceProxy? Find(string? evt, int id) =>
        evt is not null && m_cacheEvents.TryGetValue(evt, out var pool) && (uint)id < (uint)pool.Count ? pool[id] : null;
}
