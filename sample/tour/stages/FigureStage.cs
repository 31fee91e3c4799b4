using System.Globalization;
using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>
/// Shows animated figures without a battle. The figures of a group repeat the same steps, but not in time with one another.
/// </summary>
sealed class FigureStage : Component
{
    /// <summary>A group of equal figures that stand in rows and columns.</summary>
    public sealed class Group
    {
        public string[] meshes = [];
        public Color side = Color.White;
        public int columns = 1, rows = 1;
        public Vector2 spacing = new(1.6f, 1.8f);

        /// <summary>Position of the group's middle, and the direction in degrees in which the figures look.</summary>
        public Vector3 position;
        public float turn, scale = 1f;

        /// <summary>
        /// What each figure does, one step per text: a clip, its duration in seconds, and the forward speed in units per second. After the
        /// last step the figure starts again from its place.
        /// </summary>
        public string[] steps = [];

        /// <summary>True when the figures stand exactly in line and all do the same at the same time.</summary>
        public bool drilled;

        /// <summary>How far the turrets swing to each side, in degrees.</summary>
        public float aim;
        public float gray, alpha = 1f;
        public bool monster;
        public Vector4 scan;

        /// <summary>
        /// Name of the bone that carries the mesh's first attachment (empty for none), and the position of the attachment on that bone.
        /// </summary>
        public string carriedOn = "";
        public Vector3 carriedAt;
    }

    sealed class Figure(Group group, InstancedThread.Character character, Vector3 home, float delay)
    {
        public readonly Group Group = group;
        public readonly InstancedThread.Character Character = character;
        public readonly Vector3 Home = home;
        public readonly float Delay = delay;
        public Vector3 Position = home;
        public int Step = -1;
        public float Left;
    }

    readonly record struct Step(int Clip, bool Loops, float Seconds, float Speed);

    const float Fade = 0.2f;

    readonly InstancedThread thread = new();
    readonly List<Figure> figures = [];
    readonly Dictionary<Group, Step[]> steps = [];
    float time;

    public List<Group> groups = [];

    protected override void OnCreated()
    {
        EntityAdminUtil.Running = new();
        EntityAdminUtil.Running.Init();
        InstancedCharacter.UpdateEnemyColor(BiomeType.Grassland);
        FastShadowManager.Existing?.SetRenderCamera(Camera.Main);
        var random = new Random(3);
        foreach (var group in groups)
        {
            var facing = Rotation.Euler(0f, group.turn, 0f);
            for (var i = 0; i < group.columns * group.rows; i++)
            {
                var character = new InstancedThread.Character();
                character.Init(group.meshes, group.side);
                character.SetGray(group.gray);
                character.SetMeshAlpha(group.alpha);
                character.SetEnemyDesaturate(group.monster);
                character.SetScanParam(group.scan);
                if (character.animationDataSet is not { } data) continue;
                if (group.carriedOn != "") character.AddAttachment(0, Matrix.Translate(group.carriedAt), 0, data.GetBoneIndex(group.carriedOn));
                if (!steps.ContainsKey(group)) steps.Add(group, [.. group.steps.Select(step => Read(step, data))]);
                Vector3 place = new((i % group.columns - (group.columns - 1) * 0.5f) * group.spacing.X, 0f, (i / group.columns - (group.rows - 1) * 0.5f) * group.spacing.Y);
                if (!group.drilled) place += new Vector3(random.NextSingle() - 0.5f, 0f, random.NextSingle() - 0.5f) * 0.5f;
                figures.Add(new(group, character, group.position + Vector3.Transform(place, facing), group.drilled ? 0f : random.NextSingle() * steps[group].Sum(step => step.Seconds)));
            }
        }
        foreach (var figure in figures) Act(figure, figure.Delay);
    }

    protected override void OnDestroyed()
    {
        foreach (var figure in figures) figure.Character.OnRecycled();
        EntityAdminUtil.Running = null;
    }

    protected override void OnFrame()
    {
        time += Clock.Delta;
        foreach (var figure in figures)
        {
            Act(figure, Clock.Delta);
            figure.Character.SetMainWeaponAngle(MathF.Sin(time + figure.Delay) * figure.Group.aim * Maths.DegToRad);
            var facing = Rotation.Euler(0f, figure.Group.turn, 0f);
            for (var i = 0; i < figure.Character.meshCount; i++) figure.Character.SetTransform(i, figure.Position, facing, new(figure.Group.scale));
            thread.UpdateCharacter(figure.Character, draw: true);
        }
    }

    protected override void OnLateFrame() => thread.MainThreadUpdate(Clock.Delta);

    void Act(Figure figure, float seconds)
    {
        var own = steps[figure.Group];
        while (true)
        {
            var part = MathF.Min(seconds, figure.Left);
            if (figure.Step >= 0) figure.Position += Rotation.Euler(0f, figure.Group.turn, 0f).Forward() * (own[figure.Step].Speed * part);
            figure.Left -= part;
            seconds -= part;
            if (figure.Left > 0f) return;
            figure.Step = (figure.Step + 1) % own.Length;
            if (figure.Step == 0) figure.Position = figure.Home;
            figure.Left = own[figure.Step].Seconds;
            figure.Character.PlayAnimation(own[figure.Step].Clip, own[figure.Step].Loops, Fade, 1f);
        }
    }

    /// <summary>
    /// Parses a step. "Run 4 3.3" repeats the clip Run for 4 seconds and moves by 3.3 units per second. Without a duration, the clip plays
    /// once. With a full stop, as in "Fall. 4", the clip plays once and its last pose stays until the 4 seconds are over.
    /// </summary>
    static Step Read(string text, AnimationDataSet data)
    {
        var words = text.Split(' ');
        var clip = data.AnimationIndex(words[0].TrimEnd('.'));
        float Number(int index, float missing) => words.Length > index ? float.Parse(words[index], CultureInfo.InvariantCulture) : missing;
        return new(clip, Loops: words.Length > 1 && !words[0].EndsWith('.'), Number(1, data.GetFrameCount(clip) / AnimationDataSet.AniFramePerSec), Number(2, 0f));
    }
}
