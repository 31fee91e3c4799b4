using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>
/// A board with a button for each sound of the game. Switches and sliders control the movement and firing sounds of a troop, and the height
/// from which the camera hears them.
/// </summary>
sealed class SoundStage : Component
{
    /// <summary>Maximum number of figures in the troop.</summary>
    const int MaxFigures = 30;

    /// <summary>Lowest and highest position of the camera.</summary>
    const float MinHeight = 15f, MaxHeight = 95f;

    /// <summary>Plays the sounds of the troop.</summary>
    readonly TroopAudioMgr troop = new();

    /// <summary>The path of each sound, and the label of its button, which is highlighted while the sound is playing.</summary>
    readonly List<(string Path, LabelColor Label)> sounds = [];

    /// <summary>For each sound, the number of the instance that was started last.</summary>
    readonly Dictionary<string, int> lastInstances = [];

    /// <summary>The state of the troop whose sounds are playing now.</summary>
    (int FigureCount, bool AreTanks, bool Move, bool Fire) current;

    /// <summary>Template that is copied for each sound. The label of the copy shows the sound's name.</summary>
    public GameObject? button;

    /// <summary>Switches that make the troop consist of tanks, move and fire.</summary>
    public ToggleButton? tanks, moves, fires;

    /// <summary>Sliders for the number of figures and for the height of the camera.</summary>
    public ValueSlider? size, height;

    /// <summary>Labels that show the number of figures and the height of the camera.</summary>
    public UILabel? sizeText, heightText;

    /// <summary>Makes the buttons, each with a short name of its sound.</summary>
    protected override void OnCreated()
    {
        // The sounds of a troop play at its position. A new troop without figures is enough for this. It stays at the origin.
        troop.Init(new CombatTroopIns());
        foreach (var sound in Sound.Table!.Events)
        {
            // Music gets no button.
            if (sound.Bus == "bus:/Music") continue;
            var copy = GameObject.Copy(button!, button!.Transform.Parent!);
            copy.SetActive(true);
            var label = copy.GetBelow<UILabel>()!;
            copy.Name = NameOf(sound.Path);
            label.text = char.ToUpperInvariant(copy.Name[0]) + copy.Name[1..];
            UIEventListener.Get(copy).onClick = _ => PlayOrStop(sound);
            sounds.Add((sound.Path, label.Get<LabelColor>()!));
        }
    }

    /// <summary>Highlights the sounds that are playing, and applies the switches and sliders to the troop and the camera.</summary>
    protected override void OnFrame()
    {
        foreach (var (path, label) in sounds) label.Hightlight(IsPlaying(path));
        var count = 1 + (int)MathF.Round(size!.value * (MaxFigures - 1));
        var cameraHeight = MinHeight + (MaxHeight - MinHeight) * height!.value;
        // The camera looks straight down on the troop.
        Camera.Main!.Transform.Position = new(0f, cameraHeight, 0f);
        Camera.Main.Transform.Euler = new(90f, -90f, 0f);
        UpdateTroopSounds((count, tanks!.value, moves!.value, fires!.value));
        sizeText!.text = $"{count}";
        heightText!.text = $"{cameraHeight:0}";
    }

    protected override void OnDestroyed() => troop.Destroy();

    /// <summary>Returns a short name for a sound: the last two words of its path, not counting "UI".</summary>
    static string NameOf(string path)
    {
        var fileName = path[(path.LastIndexOf('/') + 1)..];
        var words = fileName.Split('_').Where(static word => word != "UI");
        return string.Join(' ', words.TakeLast(2));
    }

    bool IsPlaying(string path) => AudioManager.Instance!.IsPlaying(path, lastInstances.GetValueOrDefault(path, -1));

    /// <summary>Starts a sound. A looping sound that is already playing is stopped instead.</summary>
    void PlayOrStop(SoundEvent sound)
    {
        var audio = AudioManager.Instance!;
        var path = sound.Path;
        if (sound.Loop && IsPlaying(path)) lastInstances[path] = audio.Stop(path, lastInstances[path]);
        else if (sound.Positional) lastInstances[path] = audio.Play3D(path, Vector3.Zero, isLoop: sound.Loop);
        else lastInstances[path] = audio.Play2D(path, sound.Loop, volume: 1f);
    }

    /// <summary>Starts and stops the sounds of single figures, so that they match the wanted state of the troop.</summary>
    void UpdateTroopSounds((int FigureCount, bool AreTanks, bool Move, bool Fire) wanted)
    {
        if (wanted == current) return;
        // Tanks and soldiers have different sounds, so stop all of them when the kind has changed.
        if (wanted.AreTanks != current.AreTanks) troop.Destroy();
        current = wanted;
        for (uint figure = 0; figure < MaxFigures; figure++)
        {
            var isThere = figure < wanted.FigureCount;
            if (isThere && wanted.Move) troop.AddMoving(wanted.AreTanks ? "event:/SFX/engine" : "event:/SFX/march", figure);
            else troop.RemoveMoving(figure);
            if (isThere && wanted.Fire) troop.AddAttack(wanted.AreTanks ? "event:/SFX/barrage" : "event:/SFX/volley", figure);
            else troop.RemoveAttack(figure);
        }
    }
}
