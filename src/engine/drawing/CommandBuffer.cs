namespace Trelm.Engine;

/// <summary>
/// A list of recorded drawing commands. Run it once with <see cref="Graphics.Execute"/>, or attach it to a camera to run it in every
/// picture. Matrices and property blocks are copied when a command is recorded; materials and meshes are read when it runs.
/// </summary>
public sealed class CommandBuffer
{
    /// <summary>The kind of a command: set the target, clear it, set the view, draw, copy a texture, or set a global value.</summary>
    enum Kind : byte { Target, Clear, View, Draw, Copy, Value }

    /// <summary>One recorded command. The kind determines which of the other fields are used.</summary>
    struct Command
    {
        public Kind Kind;

        /// <summary>True when a target texture was recorded, false for the screen. The texture may have been destroyed since.</summary>
        public bool HasTarget;

        public bool ClearsDepth;

        /// <summary>Depending on the kind, the index of the draw, of the shader pass, or of the shader property.</summary>
        public int Index;

        /// <summary>The colour for clearing, or the value of a shader property.</summary>
        public Vector4? Vector;
        public Texture? Texture;
        public RenderTexture? Target;
        public Material? Material;
        public Matrix View, Projection;

        /// <summary>True when the target texture was destroyed after the recording.</summary>
        public readonly bool IsTargetDestroyed => HasTarget && Target == null;
    }

    readonly DrawList draws = new();
    Command[] commands = new Command[8];
    int count;

    public string Name { get; set; } = "";

    public void Clear()
    {
        Array.Clear(commands, 0, count);
        count = 0;
        draws.Clear();
    }

    /// <summary>Makes the following commands draw to a texture, or to the screen when it is null.</summary>
    public void SetTarget(RenderTexture? target)
    {
        ref var command = ref Record(Kind.Target);
        command.Target = target;
        command.HasTarget = target is not null;
    }

    /// <summary>Clears the target's colour, its depth, or both.</summary>
    public void ClearTarget(Color? color, bool depth = true)
    {
        ref var command = ref Record(Kind.Clear);
        command.Vector = color is { } fill ? (Vector4)fill : null;
        command.ClearsDepth = depth;
    }

    /// <summary>Sets the camera matrices for the following draws.</summary>
    /// <param name="view">Converts from world space to camera space.</param>
    /// <param name="projection">Converts from camera space to clip space.</param>
    public void SetView(in Matrix view, in Matrix projection)
    {
        ref var command = ref Record(Kind.View);
        command.View = view;
        command.Projection = projection;
    }

    /// <summary>Draws a mesh.</summary>
    /// <param name="place">Converts from the space of the mesh to world space.</param>
    /// <param name="pass">Index of the shader pass to draw, or -1 for all passes.</param>
    public void DrawMesh(Mesh mesh, in Matrix place, Material material, int subMesh = 0, int pass = -1, PropertyBlock? block = null)
    {
        draws.Add(mesh, place, material, block, subMesh);
        draws.Last.Pass = pass;
        Record(Kind.Draw).Index = draws.Count - 1;
    }

    /// <summary>Draws the mesh once for each matrix. Arrays in the block give each instance its own values.</summary>
    public void DrawInstances(Mesh mesh, ReadOnlySpan<Matrix> places, Material material, int subMesh = 0, int pass = -1,
        PropertyBlock? block = null)
    {
        if (places.IsEmpty) return;
        draws.AddInstances(mesh, places, material, block, subMesh);
        draws.Last.Pass = pass;
        Record(Kind.Draw).Index = draws.Count - 1;
    }

    /// <summary>Draws the mesh of a renderer where it is now, but with another material.</summary>
    public void DrawRenderer(Renderer renderer, Material material, int subMesh = 0, int pass = -1)
    {
        if (renderer == null || !renderer.Describe(draws, material, subMesh)) return;
        draws.Last.Pass = pass;
        Record(Kind.Draw).Index = draws.Count - 1;
    }

    /// <summary>
    /// Copies a texture to a whole render target, or to the screen when the target is null, optionally through a material.
    /// </summary>
    public void Blit(Texture source, RenderTexture? target, Material? material = null, int pass = -1)
    {
        ref var command = ref Record(Kind.Copy);
        command.Texture = source;
        command.Target = target;
        command.HasTarget = target is not null;
        command.Material = material;
        command.Index = pass;
    }

    /// <summary>Sets a value in <see cref="ShaderGlobals"/> when the command runs, so that it applies to the following draws.</summary>
    public void SetGlobalVector(ShaderProperty property, Vector4 value)
    {
        ref var command = ref Record(Kind.Value);
        command.Index = property.Number;
        command.Vector = value;
    }

    /// <summary>Runs all commands, and then returns to the target and view that were in use before.</summary>
    internal void Run(CurrentTarget current)
    {
        var stateBefore = current.Now;
        // The target texture may have been destroyed since the recording. Its draws are then skipped until the next target is set.
        var isTargetDestroyed = false;
        for (var i = 0; i < count; i++)
        {
            ref var command = ref commands[i];
            switch (command.Kind)
            {
                case Kind.Target:
                    isTargetDestroyed = command.IsTargetDestroyed;
                    if (!isTargetDestroyed) current.SetTarget(command.Target);
                    break;
                case Kind.View:
                    current.SetView(command.View, command.Projection);
                    break;
                case Kind.Clear when !isTargetDestroyed:
                    current.Clear(command.Vector, command.ClearsDepth);
                    break;
                case Kind.Draw when !isTargetDestroyed:
                    current.Paint(draws[command.Index]);
                    break;
                case Kind.Copy when command.Texture != null && !command.IsTargetDestroyed:
                    current.Copy(command.Texture, command.Target, command.Material, command.Index);
                    break;
                case Kind.Value:
                    ShaderGlobals.SetVector(command.Index, command.Vector!.Value);
                    break;
            }
        }
        current.Restore(stateBefore);
    }

    /// <summary>Adds a command, whose fields the caller has to set.</summary>
    ref Command Record(Kind kind)
    {
        if (count == commands.Length) Array.Resize(ref commands, count * 2);
        ref var command = ref commands[count++];
        command = new() { Kind = kind };
        return ref command;
    }
}
