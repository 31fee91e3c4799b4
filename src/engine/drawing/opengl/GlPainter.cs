using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>Makes the OpenGL calls for a draw.</summary>
sealed unsafe class GlPainter(GlDevice device)
{
    /// <summary>Number of draw calls since the start.</summary>
    public int Calls { get; private set; }

    public void Paint(in Draw draw)
    {
        if (draw.Material == null || draw.Mesh == null || draw.Material.Shader is not { } shader || shader == null) return;
        if (draw.Mesh.Upload(device) is not { } mesh) return;
        var part = draw.Mesh.Part(draw.SubMesh);
        if (part.Count == 0) return;

        if (draw.Pass >= 0)
        {
            if (draw.Pass < shader.Passes.Length) Paint(draw, shader, shader.Passes[draw.Pass], mesh, part);
            return;
        }
        foreach (var pass in shader.Passes)
            if (pass.Lod <= Shader.MaximumLod) Paint(draw, shader, pass, mesh, part);
    }

    void Paint(in Draw draw, Shader shader, ShaderPass pass, GlMesh mesh, in MeshPart part)
    {
        if (shader.Program(device, pass, draw.Material.KeywordMask | (draw.Instances > 0 ? Shader.Instanced : 0) | (draw.Skinned ? Shader.Skinned : 0)) is not { } program) return;
        program.Use();
        program.Apply(draw.Material, draw.Values);
        device.Set(draw.CoversAll ? pass.State with { DepthTest = DepthTest.Off }
            : pass.DepthTestId < 0 ? pass.State
            : pass.State with { DepthTest = (DepthTest)program.FindVector(pass.DepthTestId, draw.Material, draw.Values).X });
        var kind = part.Topology switch { MeshTopology.Lines => PrimitiveType.Lines, MeshTopology.Points => PrimitiveType.Points, _ => PrimitiveType.Triangles };
        var first = (void*)((nint)part.First * sizeof(int));
        device.SetMirrored(draw.Place.IsMirrored);
        Calls++;
        if (draw.Instances == 0)
        {
            program.SetPlace(draw.Place);
            mesh.Bind();
            device.Gl.DrawElements(kind, (uint)part.Count, DrawElementsType.UnsignedInt, first);
            return;
        }
        mesh.Bind();
        SetInstances(draw, program, mesh);
        device.Gl.DrawElementsInstanced(kind, (uint)part.Count, DrawElementsType.UnsignedInt, first, (uint)draw.Instances);
    }

    /// <summary>
    /// Sets the shader values of the instances. Properties with one value per instance are written to the stream, the others get one value
    /// for all.
    /// </summary>
    void SetInstances(in Draw draw, GlProgram program, GlMesh mesh)
    {
        var owned = 0;
        foreach (var (_, id) in program.InstanceValues)
            if (!OwnValues(draw, id).IsEmpty) owned++;
        var room = device.Stream.Begin(owned * draw.Instances, out var at);
        foreach (var (attribute, id) in program.InstanceValues)
        {
            var values = OwnValues(draw, id);
            if (values.IsEmpty)
            {
                mesh.SetShared(attribute, program.FindVector(id, draw.Material, draw.Values));
                continue;
            }
            values.CopyTo(room);
            room = room[values.Length..];
            mesh.SetInstances(attribute, at);
            at += values.Length * sizeof(Vector4);
        }
        device.Stream.End();
    }

    static ReadOnlySpan<Vector4> OwnValues(in Draw draw, int id) =>
        draw.Values is not null && draw.Values.TryGet(id, out ReadOnlySpan<Vector4> values) && values.Length >= draw.Instances ? values[..draw.Instances] : default;
}
