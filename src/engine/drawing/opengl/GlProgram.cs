using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>
/// A compiled variant of a shader pass. It remembers the values that it was given last, so that only changes are sent to the driver.
/// </summary>
sealed unsafe class GlProgram
{
    enum Kind : byte { Float, Vector2, Vector3, Vector4, Int, Matrix, Texture }

    struct Uniform
    {
        public int Location, Id, Length, Unit;

        /// <summary>
        /// For a uniform such as "_MainTex_TexelSize", the property id of the texture whose size it contains; otherwise -1.
        /// </summary>
        public int SizeOf;

        /// <summary>
        /// The value when the property was not set anywhere: a neutral scale and offset for names that end with "_ST", otherwise zero.
        /// </summary>
        public Vector4 Unset;

        public Kind Kind;
        public bool Known;
        public Vector4 Last;
    }

    const int FirstInstanceAttribute = (int)VertexAttribute.Count;

    static readonly int placeId = ShaderProperty.Id("objectToWorld");

    readonly GlDevice device;
    readonly Shader shader;
    readonly GlName name;
    readonly Uniform[] uniforms;
    readonly int place = -1;
    Material? material;
    (int Material, int Globals, int Epoch) applied;

    GlProgram(GlDevice device, Shader shader, GlName name)
    {
        (this.device, this.shader, this.name) = (device, shader, name);
        var gl = device.Gl;
        device.Use(name.Id);
        var found = new List<Uniform>();
        var units = 0;
        for (var i = 0u; i < gl.GetProgram(name.Id, ProgramPropertyARB.ActiveUniforms); i++)
        {
            var text = gl.GetActiveUniform(name.Id, i, out var length, out var type);
            var location = gl.GetUniformLocation(name.Id, text);
            if (location < 0) continue;
            text = text.Replace("[0]", "");
            var uniform = new Uniform { Location = location, Id = ShaderProperty.Id(text), Length = length, SizeOf = -1, Kind = KindOf(type, text) };
            if (length > 1 && uniform.Kind is not (Kind.Vector4 or Kind.Matrix)) throw new NotSupportedException($"has the array '{text}': arrays are of vec4 or mat4.");
            if (uniform.Id == placeId)
            {
                place = location;
                continue;
            }
            if (text.EndsWith("_TexelSize", StringComparison.Ordinal)) uniform.SizeOf = ShaderProperty.Id(text[..^"_TexelSize".Length]);
            if (text.EndsWith("_ST", StringComparison.Ordinal)) uniform.Unset = new(1f, 1f, 0f, 0f);
            if (uniform.Kind == Kind.Texture)
            {
                if (units == GlDevice.WorkUnit) throw new NotSupportedException($"reads more than {GlDevice.WorkUnit} textures.");
                gl.Uniform1(location, uniform.Unit = units++);
            }
            found.Add(uniform);
        }
        uniforms = [.. found];
        var block = gl.GetUniformBlockIndex(name.Id, "Frame");
        if (block != uint.MaxValue) gl.UniformBlockBinding(name.Id, block, GlFrameValues.Binding);
    }

    /// <summary>The attributes with one value per instance: their location, and the id of the property with the values.</summary>
    public (uint Attribute, int Id)[] InstanceValues { get; private init; } = [];

    /// <summary>Compiles a program. When the code has a mistake, logs it and returns null.</summary>
    public static GlProgram? Compile(GlDevice device, Shader shader, string vertex, string fragment)
    {
        var gl = device.Gl;
        var first = Stage(gl, ShaderType.VertexShader, vertex, shader);
        var second = Stage(gl, ShaderType.FragmentShader, fragment, shader);
        if (first == 0 || second == 0)
        {
            gl.DeleteShader(first);
            gl.DeleteShader(second);
            return null;
        }
        var name = new GlName(device, GlKind.Program);
        gl.AttachShader(name.Id, first);
        gl.AttachShader(name.Id, second);
        for (var i = 0u; i < (uint)VertexAttribute.Count; i++) gl.BindAttribLocation(name.Id, i, ShaderSource.AttributeName((VertexAttribute)i));
        gl.LinkProgram(name.Id);
        var instanced = InstanceAttributes(gl, name.Id);
        if (instanced.Length > 0)
        {
            // Move these attributes behind those of the mesh and link again. The driver may have given them the location of mesh data that
            // this shader does not use.
            for (var i = 0; i < instanced.Length; i++) gl.BindAttribLocation(name.Id, (uint)(FirstInstanceAttribute + i), instanced[i]);
            gl.LinkProgram(name.Id);
        }
        gl.DeleteShader(first);
        gl.DeleteShader(second);
        if (gl.GetProgram(name.Id, ProgramPropertyARB.LinkStatus) == 0)
        {
            Log.Error($"The shader '{shader.Name}' ({shader.FileName}) does not link: {gl.GetProgramInfoLog(name.Id).Trim()}");
            name.Dispose();
            return null;
        }
        try
        {
            return new(device, shader, name)
            {
                InstanceValues = [.. instanced.Select((text, i) => ((uint)(FirstInstanceAttribute + i), ShaderProperty.Id(text)))],
            };
        }
        catch (NotSupportedException exception)
        {
            Log.Error($"The shader '{shader.Name}' ({shader.FileName}) {exception.Message}");
            name.Dispose();
            return null;
        }
    }

    public void Use() => device.Use(name.Id);

    public void SetPlace(in Matrix matrix)
    {
        if (place < 0) return;
        fixed (Matrix* start = &matrix) device.Gl.UniformMatrix4(place, 1, false, (float*)start);
    }

    /// <summary>
    /// Sets all values of the shader. Each value comes from the first of these that has one: the draw, the material, the shader's defaults,
    /// the global values.
    /// </summary>
    public void Apply(Material material, PropertyTable? values)
    {
        var versions = (material.Table.Version, ShaderGlobals.Table.Version, GlDevice.Epoch);
        if (values is null && this.material == (object)material && applied == versions && device.LastApplied == this) return;
        for (var i = 0; i < uniforms.Length; i++)
        {
            ref var uniform = ref uniforms[i];
            if (uniform.Kind == Kind.Texture) device.Bind(uniform.Unit, FindTexture(uniform.Id, material, values).Upload(device));
            else if (uniform.Length > 1 || uniform.Kind == Kind.Matrix) SendMany(uniform, FindVectors(uniform.Id, material, values));
            else
            {
                var value = FindVector(uniform, material, values);
                if (uniform.Known && uniform.Last == value) continue;
                (uniform.Known, uniform.Last) = (true, value);
                Send(uniform, value);
            }
        }
        device.LastApplied = this;
        (this.material, applied) = (values is null ? material : null, versions);
    }

    public Vector4 FindVector(int id, Material material, PropertyTable? values, Vector4 unset = default) =>
        values is not null && values.TryGet(id, out Vector4 value) || material.Table.TryGet(id, out value) ||
        shader.Defaults.TryGet(id, out value) || ShaderGlobals.Table.TryGet(id, out value) ? value : unset;

    Vector4 FindVector(in Uniform uniform, Material material, PropertyTable? values)
    {
        if (uniform.SizeOf < 0) return FindVector(uniform.Id, material, values, uniform.Unset);
        var texture = FindTexture(uniform.SizeOf, material, values);
        return new(texture.TexelSize, texture.Width, texture.Height);
    }

    Texture FindTexture(int id, Material material, PropertyTable? values)
    {
        var declared = shader.Defaults.TryGet(id, out Texture? fallback);
        var found = values is not null && values.TryGet(id, out Texture? texture) || material.Table.TryGet(id, out texture) || !declared && ShaderGlobals.Table.TryGet(id, out texture);
        if (found && texture != null) return texture;
        return fallback ?? Texture2D.White;
    }

    ReadOnlySpan<Vector4> FindVectors(int id, Material material, PropertyTable? values)
    {
        ReadOnlySpan<Vector4> vectors;
        if (values is not null && values.TryGet(id, out vectors) || material.Table.TryGet(id, out vectors) || ShaderGlobals.Table.TryGet(id, out vectors)) return vectors;
        return default;
    }

    void Send(in Uniform uniform, Vector4 value)
    {
        var gl = device.Gl;
        switch (uniform.Kind)
        {
            case Kind.Float: gl.Uniform1(uniform.Location, value.X); break;
            case Kind.Vector2: gl.Uniform2(uniform.Location, value.X, value.Y); break;
            case Kind.Vector3: gl.Uniform3(uniform.Location, value.X, value.Y, value.Z); break;
            case Kind.Vector4: gl.Uniform4(uniform.Location, value.X, value.Y, value.Z, value.W); break;
            default: gl.Uniform1(uniform.Location, (int)value.X); break;
        }
    }

    void SendMany(in Uniform uniform, ReadOnlySpan<Vector4> values)
    {
        if (values.IsEmpty) return;
        fixed (Vector4* start = values)
        {
            if (uniform.Kind == Kind.Matrix) device.Gl.UniformMatrix4(uniform.Location, (uint)Math.Min(uniform.Length, values.Length / 4), false, (float*)start);
            else device.Gl.Uniform4(uniform.Location, (uint)Math.Min(uniform.Length, values.Length), (float*)start);
        }
    }

    static uint Stage(GL gl, ShaderType type, string text, Shader shader)
    {
        var id = gl.CreateShader(type);
        gl.ShaderSource(id, text);
        gl.CompileShader(id);
        if (gl.GetShader(id, ShaderParameterName.CompileStatus) != 0) return id;
        Log.Error($"The shader '{shader.Name}' does not compile: {shader.Source.Explain(gl.GetShaderInfoLog(id))}");
        gl.DeleteShader(id);
        return 0;
    }

    static string[] InstanceAttributes(GL gl, uint program)
    {
        var found = new List<string>();
        for (var i = 0u; i < gl.GetProgram(program, ProgramPropertyARB.ActiveAttributes); i++)
        {
            var text = gl.GetActiveAttrib(program, i, out _, out _);
            if (!text.StartsWith("gl_", StringComparison.Ordinal) && !ShaderSource.IsVertexAttribute(text)) found.Add(text);
        }
        return [.. found];
    }

    static Kind KindOf(UniformType type, string text) => type switch
    {
        UniformType.Float => Kind.Float,
        UniformType.FloatVec2 => Kind.Vector2,
        UniformType.FloatVec3 => Kind.Vector3,
        UniformType.FloatVec4 => Kind.Vector4,
        UniformType.Int or UniformType.Bool => Kind.Int,
        UniformType.FloatMat4 => Kind.Matrix,
        UniformType.Sampler2D => Kind.Texture,
        _ => throw new NotSupportedException($"asks for '{text}' of the type {type}, which no material can hold."),
    };
}
