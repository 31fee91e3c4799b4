using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>Draws meshes with OpenGL.</summary>
sealed unsafe class GlPainter(GlDevice device)
{
    /// <summary>Number of draw calls since the start.</summary>
    public int Calls { get; private set; }

    /// <summary>
    /// Draws a sub-mesh with one pass of its shader or with all passes. Draws nothing when something that is needed is missing or damaged.
    /// </summary>
    public void Paint(in Draw draw)
    {
        if (draw.Material == null || draw.Mesh == null) return;
        var shader = draw.Material.Shader;
        if (shader == null) return;
        var mesh = draw.Mesh.Upload(device);
        if (mesh is null) return;
        var part = draw.Mesh.Part(draw.SubMesh);
        if (part.Count == 0) return;

        var hasSinglePass = draw.Pass >= 0;
        if (hasSinglePass)
        {
            if (draw.Pass < shader.Passes.Length) Paint(draw, shader, shader.Passes[draw.Pass], mesh, part);
            return;
        }
        foreach (var pass in shader.Passes)
            if (pass.Lod <= Shader.MaximumLod) Paint(draw, shader, pass, mesh, part);
    }

    /// <summary>Draws a sub-mesh with one pass of a shader, either once or for all instances at the same time.</summary>
    void Paint(in Draw draw, Shader shader, ShaderPass pass, GlMesh mesh, in MeshPart part)
    {
        var variant = draw.Material.KeywordMask;
        if (draw.Instances > 0) variant |= Shader.Instanced;
        if (draw.Skinned) variant |= Shader.Skinned;
        if (shader.Program(device, pass, variant) is not { } program) return;

        program.Use();
        program.Apply(draw.Material, draw.Values);
        device.Set(StateOf(draw, pass, program));
        device.SetMirrored(draw.Place.IsMirrored);
        Calls++;

        var primitive = part.Topology switch
        {
            MeshTopology.Lines => PrimitiveType.Lines,
            MeshTopology.Points => PrimitiveType.Points,
            _ => PrimitiveType.Triangles,
        };
        var firstIndex = (void*)((nint)part.First * sizeof(int));
        if (draw.Instances == 0)
        {
            program.SetPlace(draw.Place);
            mesh.Bind();
            device.Gl.DrawElements(primitive, (uint)part.Count, DrawElementsType.UnsignedInt, firstIndex);
            return;
        }
        mesh.Bind();
        SetInstances(draw, program, mesh);
        device.Gl.DrawElementsInstanced(primitive, (uint)part.Count, DrawElementsType.UnsignedInt, firstIndex, (uint)draw.Instances);
    }

    /// <summary>
    /// Returns the blending, depth and culling settings of a pass. The draw can switch off the depth test, and a material property can
    /// choose another one.
    /// </summary>
    static PassState StateOf(in Draw draw, ShaderPass pass, GlProgram program)
    {
        if (draw.CoversAll) return pass.State with { DepthTest = DepthTest.Off };
        if (pass.DepthTestId == ShaderPass.NoProperty) return pass.State;
        var depthTest = (DepthTest)program.FindVector(pass.DepthTestId, draw.Material, draw.Values).X;
        return pass.State with { DepthTest = depthTest };
    }

    /// <summary>
    /// Sets the shader values of the instances. Properties with one value per instance are written to <see cref="GlDevice.Stream"/>, where
    /// the values of each property follow those of the one before. The remaining properties get the same value for all instances.
    /// </summary>
    void SetInstances(in Draw draw, GlProgram program, GlMesh mesh)
    {
        var arrayCount = 0;
        foreach (var (_, id) in program.InstanceValues)
            if (!ValuesPerInstance(draw, id).IsEmpty) arrayCount++;

        var space = device.Stream.Begin(arrayCount * draw.Instances, out var offset);
        foreach (var (attribute, id) in program.InstanceValues)
        {
            var values = ValuesPerInstance(draw, id);
            if (values.IsEmpty)
            {
                mesh.SetShared(attribute, program.FindVector(id, draw.Material, draw.Values));
                continue;
            }
            values.CopyTo(space);
            space = space[values.Length..];
            mesh.SetInstances(attribute, offset);
            offset += values.Length * sizeof(Vector4);
        }
        device.Stream.End();
    }

    /// <summary>Returns the array of a draw with one value per instance, or an empty one when all instances have the same value.</summary>
    static ReadOnlySpan<Vector4> ValuesPerInstance(in Draw draw, int id)
    {
        if (draw.Values is null || !draw.Values.TryGet(id, out ReadOnlySpan<Vector4> values)) return default;
        return values.Length >= draw.Instances ? values[..draw.Instances] : default;
    }
}
