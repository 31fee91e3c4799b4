using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>
/// A board with a button for each sound of the game. Switches and sliders control the movement and firing sounds of a troop, and the height
/// from which the camera hears them.
/// </summary>
sealed class SoundStage : Component
{
    const int MostFigures = 30;
    const float Lowest = 15f, Highest = 95f;

    readonly TroopAudioMgr troop = new();
    readonly List<(string Path, LabelColor Label)> sounds = [];
    readonly Dictionary<string, int> playing = [];
    (int Count, bool AreTanks, bool Move, bool Fire) heard;

    /// <summary>Template that is copied for each sound. The label of the copy shows the sound's name.</summary>
    public GameObject? button;

    public ToggleButton? tanks, moves, fires;
    public ValueSlider? size, height;
    public UILabel? sizeText, heightText;

    protected override void OnCreated()
    {
        troop.Init(new CombatTroopIns());
        foreach (var sound in Sound.Table!.Events)
        {
            if (sound.Bus == "bus:/Music") continue;
            var made = GameObject.Copy(button!, button!.Transform.Parent!);
            made.SetActive(true);
            var label = made.GetBelow<UILabel>()!;
            made.Name = NameOf(sound.Path);
            label.text = char.ToUpperInvariant(made.Name[0]) + made.Name[1..];
            UIEventListener.Get(made).onClick = _ => Switch(sound);
            sounds.Add((sound.Path, label.Get<LabelColor>()!));
        }
    }

    protected override void OnFrame()
    {
        foreach (var (path, label) in sounds) label.Hightlight(IsPlaying(path));
        var count = 1 + (int)MathF.Round(size!.value * (MostFigures - 1));
        var above = Lowest + (Highest - Lowest) * height!.value;
        Camera.Main!.Transform.Position = new(0f, above, 0f);
        Camera.Main.Transform.Euler = new(90f, -90f, 0f);
        Hear((count, tanks!.value, moves!.value, fires!.value));
        (sizeText!.text, heightText!.text) = ($"{count}", $"{above:0}");
    }

    protected override void OnDestroyed() => troop.Destroy();

    /// <summary>Returns a short name for a sound: the last two words of its path, not counting "UI".</summary>
    static string NameOf(string path) => string.Join(' ', path[(path.LastIndexOf('/') + 1)..].Split('_').Where(static word => word != "UI").TakeLast(2));

    bool IsPlaying(string path) => AudioManager.Instance!.IsPlaying(path, playing.GetValueOrDefault(path, -1));

    void Switch(SoundEvent sound)
    {
        var audio = AudioManager.Instance!;
        if (sound.Loop && IsPlaying(sound.Path)) playing[sound.Path] = audio.Stop(sound.Path, playing[sound.Path]);
        else playing[sound.Path] = sound.Positional ? audio.Play3D(sound.Path, Vector3.Zero, isLoop: sound.Loop) : audio.Play2D(sound.Path, sound.Loop, 1f);
    }

    void Hear((int Count, bool AreTanks, bool Move, bool Fire) wanted)
    {
        if (wanted == heard) return;
        if (wanted.AreTanks != heard.AreTanks) troop.Destroy();
        heard = wanted;
        for (uint figure = 0; figure < MostFigures; figure++)
        {
            var isThere = figure < wanted.Count;
            if (isThere && wanted.Move) troop.AddMoving(wanted.AreTanks ? "event:/SFX/engine" : "event:/SFX/march", figure);
            else troop.RemoveMoving(figure);
            if (isThere && wanted.Fire) troop.AddAttack(wanted.AreTanks ? "event:/SFX/barrage" : "event:/SFX/volley", figure);
            else troop.RemoveAttack(figure);
        }
    }
}
