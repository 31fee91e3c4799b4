namespace Trelm.Engine;

/// <summary>
/// A list of recorded drawing commands. Run it once with <see cref="Graphics.Execute"/>, or attach it to a camera to run it in every
/// picture. Matrices and property blocks are copied when a command is recorded; materials and meshes are read when it runs.
/// </summary>
public sealed class CommandBuffer
{
    enum Kind : byte { Target, Clear, View, Draw, Copy, Value }

    struct Command
    {
        public Kind Kind;
        public bool Depth;
        public int Index;
        public Vector4? Vector;
        public Texture? Texture;
        public RenderTexture? Target;
        public Material? Material;
        public Matrix View, Projection;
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
        ref var command = ref Next(Kind.Target);
        command.Target = target;
        command.Depth = target is not null;
    }

    /// <summary>Clears the target's colour, its depth, or both.</summary>
    public void ClearTarget(Color? color, bool depth = true)
    {
        ref var command = ref Next(Kind.Clear);
        command.Vector = color is { } fill ? (Vector4)fill : null;
        command.Depth = depth;
    }

    public void SetView(in Matrix view, in Matrix projection)
    {
        ref var command = ref Next(Kind.View);
        (command.View, command.Projection) = (view, projection);
    }

    /// <param name="pass">Index of the shader pass to draw, or -1 for all passes.</param>
    public void DrawMesh(Mesh mesh, in Matrix place, Material material, int subMesh = 0, int pass = -1, PropertyBlock? block = null)
    {
        draws.Add(mesh, place, material, block, subMesh);
        draws.Last.Pass = pass;
        Next(Kind.Draw).Index = draws.Count - 1;
    }

    /// <summary>Draws the mesh once for each matrix. Arrays in the block give each instance its own values.</summary>
    public void DrawInstances(Mesh mesh, ReadOnlySpan<Matrix> places, Material material, int subMesh = 0, int pass = -1, PropertyBlock? block = null)
    {
        if (places.IsEmpty) return;
        draws.AddInstances(mesh, places, material, block, subMesh);
        draws.Last.Pass = pass;
        Next(Kind.Draw).Index = draws.Count - 1;
    }

    /// <summary>Draws the mesh of a renderer where it is now, but with another material.</summary>
    public void DrawRenderer(Renderer renderer, Material material, int subMesh = 0, int pass = -1)
    {
        if (renderer == null || !renderer.Describe(draws, material, subMesh)) return;
        draws.Last.Pass = pass;
        Next(Kind.Draw).Index = draws.Count - 1;
    }

    /// <summary>
    /// Copies a texture to a whole render target, or to the screen when the target is null, optionally through a material.
    /// </summary>
    public void Blit(Texture source, RenderTexture? target, Material? material = null, int pass = -1)
    {
        ref var command = ref Next(Kind.Copy);
        (command.Texture, command.Target, command.Depth, command.Material, command.Index) = (source, target, target is not null, material, pass);
    }

    public void SetGlobalVector(ShaderProperty property, Vector4 value)
    {
        ref var command = ref Next(Kind.Value);
        (command.Index, command.Vector) = (property.Number, value);
    }

    internal void Run(CurrentTarget current)
    {
        var before = current.Now;
        // The target texture may have been destroyed since the recording. Its draws are then skipped until the next target is set.
        var lost = false;
        for (var i = 0; i < count; i++)
        {
            ref var command = ref commands[i];
            switch (command.Kind)
            {
                case Kind.Target:
                    lost = command.Depth && command.Target == null;
                    if (!lost) current.SetTarget(command.Target);
                    break;
                case Kind.View: current.SetView(command.View, command.Projection); break;
                case Kind.Clear when !lost: current.Clear(command.Vector, command.Depth); break;
                case Kind.Draw when !lost: current.Paint(draws[command.Index]); break;
                case Kind.Copy when command.Texture != null && (!command.Depth || command.Target != null):
                    current.Copy(command.Texture, command.Target, command.Material, command.Index);
                    break;
                case Kind.Value: ShaderGlobals.SetVector(command.Index, command.Vector!.Value); break;
            }
        }
        current.Restore(before);
    }

    ref Command Next(Kind kind)
    {
        if (count == commands.Length) Array.Resize(ref commands, count * 2);
        ref var command = ref commands[count++];
        command = new() { Kind = kind };
        return ref command;
    }
}
