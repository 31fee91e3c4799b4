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
        /// <summary>Names of the meshes that a figure consists of.</summary>
        public string[] meshes = [];

        /// <summary>Colour of the figures' owner.</summary>
        public Color side = Color.White;

        public int columns = 1;
        public int rows = 1;

        /// <summary>Distance between two columns and between two rows.</summary>
        public Vector2 spacing = new(1.6f, 1.8f);

        /// <summary>Position of the group's middle.</summary>
        public Vector3 position;

        /// <summary>Direction in which the figures look, in degrees.</summary>
        public float turn;

        public float scale = 1f;

        /// <summary>
        /// The actions of each figure, one per text: a clip, its duration in seconds, and the forward speed in units per second. After the
        /// last step the figure starts again from its place.
        /// </summary>
        public string[] steps = [];

        /// <summary>True when the figures stand exactly in line and all do the same at the same time.</summary>
        public bool drilled;

        /// <summary>How far the turrets swing to each side, in degrees.</summary>
        public float aim;

        /// <summary>How much of their colour the figures lose, from 0 to 1.</summary>
        public float gray;

        public float alpha = 1f;

        /// <summary>True to show the figures in the paler colours of an enemy.</summary>
        public bool monster;

        /// <summary>
        /// The band of light that rises over a figure. Y is its kind: 0 for none, 1 for a promotion, and 2 for recovering hit points. X
        /// moves its start, as a share of the way up. Z and W are not used.
        /// </summary>
        public Vector4 scan;

        /// <summary>Name of the bone that carries the mesh's first attachment, or empty when nothing is carried.</summary>
        public string carriedOn = "";

        /// <summary>Position of the attachment on its bone.</summary>
        public Vector3 carriedAt;
    }

    /// <summary>One figure, its place in the group, and the action of <see cref="Group.steps"/> that it is doing.</summary>
    sealed class Figure(Group group, InstancedThread.Character character, Vector3 home, float headStart)
    {
        public readonly Group Group = group;
        public readonly InstancedThread.Character Character = character;

        /// <summary>The position at which the figure begins its first action.</summary>
        public readonly Vector3 Home = home;

        /// <summary>Seconds by which the figure is ahead of the others, so that they do not move in time with one another.</summary>
        public readonly float HeadStart = headStart;
        public Vector3 Position = home;

        /// <summary>Index of the current action, or -1 before the first one.</summary>
        public int StepIndex = -1;

        /// <summary>Seconds until the current action ends and the next one begins.</summary>
        public float SecondsLeft;
    }

    /// <summary>An action of a figure: a clip to play, its duration in seconds, and the forward speed in units per second.</summary>
    readonly record struct Step(int Clip, bool Loops, float Seconds, float Speed);

    /// <summary>Seconds in which one clip blends into the next.</summary>
    const float FadeTime = 0.2f;

    /// <summary>Animates and draws the figures, as in a battle.</summary>
    readonly InstancedThread thread = new();
    readonly List<Figure> figures = [];

    /// <summary>The parsed steps of each group.</summary>
    readonly Dictionary<Group, Step[]> stepsOfGroups = [];

    /// <summary>Seconds since the scene began.</summary>
    float time;

    public List<Group> groups = [];

    /// <summary>
    /// Starts the services that figures need, and makes all groups. The random numbers always start with the same seed, so the scene looks
    /// the same each time.
    /// </summary>
    protected override void OnCreated()
    {
        EntityAdminUtil.Running = new();
        EntityAdminUtil.Running.Init();
        InstancedCharacter.UpdateEnemyColor(BiomeType.Grassland);
        FastShadowManager.Existing?.SetRenderCamera(Camera.Main);
        var random = new Random(3);
        foreach (var group in groups)
            for (var i = 0; i < group.columns * group.rows; i++) AddFigure(group, i, random);
        // Let each figure skip the first seconds of its actions, so that the figures do not move in time with one another.
        foreach (var figure in figures) Act(figure, figure.HeadStart);
    }

    protected override void OnDestroyed()
    {
        foreach (var figure in figures) figure.Character.OnRecycled();
        EntityAdminUtil.Running = null;
    }

    /// <summary>Lets each figure go on with its steps, aims its turret, and queues the figure for drawing.</summary>
    protected override void OnFrame()
    {
        time += Clock.Delta;
        foreach (var figure in figures)
        {
            Act(figure, Clock.Delta);
            // The turret swings from side to side.
            figure.Character.SetMainWeaponAngle(MathF.Sin(time + figure.HeadStart) * figure.Group.aim * Maths.DegToRad);
            var facing = Rotation.Euler(0f, figure.Group.turn, 0f);
            for (var i = 0; i < figure.Character.meshCount; i++)
                figure.Character.SetTransform(i, figure.Position, facing, new(figure.Group.scale));
            thread.UpdateCharacter(figure.Character, draw: true);
        }
    }

    protected override void OnLateFrame() => thread.MainThreadUpdate(Clock.Delta);

    /// <summary>Adds the figure with an index in its group. A figure without animations is left out.</summary>
    void AddFigure(Group group, int index, Random random)
    {
        var character = new InstancedThread.Character();
        character.Init(group.meshes, group.side);
        character.SetGray(group.gray);
        character.SetMeshAlpha(group.alpha);
        // As in a battle, monsters have paler colours.
        character.SetEnemyDesaturate(group.monster);
        character.SetScanParam(group.scan);
        if (character.animationDataSet is not { } animations) return;

        if (group.carriedOn != "")
        {
            var bone = animations.GetBoneIndex(group.carriedOn);
            character.AddAttachment(meshIndex: 0, Matrix.Translate(group.carriedAt), attachmentIndex: 0, bone);
        }
        if (!stepsOfGroups.ContainsKey(group)) stepsOfGroups.Add(group, [.. group.steps.Select(step => Read(step, animations))]);

        // Row and column, counted from the middle of the group.
        var column = index % group.columns - (group.columns - 1) * 0.5f;
        var row = index / group.columns - (group.rows - 1) * 0.5f;
        Vector3 offset = new(column * group.spacing.X, 0f, row * group.spacing.Y);
        var headStart = 0f;
        if (!group.drilled)
        {
            // Move each figure a little out of line, and let it begin at another point of its steps.
            offset += new Vector3(random.NextSingle() - 0.5f, 0f, random.NextSingle() - 0.5f) * 0.5f;
            headStart = random.NextSingle() * stepsOfGroups[group].Sum(static step => step.Seconds);
        }
        var home = group.position + Vector3.Transform(offset, Rotation.Euler(0f, group.turn, 0f));
        figures.Add(new(group, character, home, headStart));
    }

    /// <summary>Lets a figure go on with its steps for some time, which may be longer than one step.</summary>
    void Act(Figure figure, float seconds)
    {
        var steps = stepsOfGroups[figure.Group];
        while (true)
        {
            var elapsed = MathF.Min(seconds, figure.SecondsLeft);
            // Before its first step, a figure has the index -1 and does not move.
            if (figure.StepIndex >= 0)
            {
                var forward = Rotation.Euler(0f, figure.Group.turn, 0f).Forward();
                figure.Position += forward * (steps[figure.StepIndex].Speed * elapsed);
            }
            figure.SecondsLeft -= elapsed;
            seconds -= elapsed;
            if (figure.SecondsLeft > 0f) return;

            figure.StepIndex = (figure.StepIndex + 1) % steps.Length;
            if (figure.StepIndex == 0) figure.Position = figure.Home;
            var next = steps[figure.StepIndex];
            figure.SecondsLeft = next.Seconds;
            figure.Character.PlayAnimation(next.Clip, next.Loops, FadeTime, speedScale: 1f);
        }
    }

    /// <summary>
    /// Parses a step. "Run 4 3.3" repeats the clip Run for 4 seconds and moves by 3.3 units per second. Without a duration, the clip plays
    /// once. With a full stop, as in "Fall. 4", the clip plays once and its last pose stays until the 4 seconds are over.
    /// </summary>
    static Step Read(string text, AnimationDataSet animations)
    {
        var words = text.Split(' ');
        var clip = animations.AnimationIndex(words[0].TrimEnd('.'));
        var clipSeconds = animations.GetFrameCount(clip) / AnimationDataSet.AniFramePerSec;
        var loops = words.Length > 1 && !words[0].EndsWith('.');
        return new(clip, loops, Number(1, clipSeconds), Number(2, 0f));

        float Number(int index, float missing) => words.Length > index ? float.Parse(words[index], CultureInfo.InvariantCulture) : missing;
    }
}
