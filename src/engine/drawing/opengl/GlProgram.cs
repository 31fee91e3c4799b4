using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>
/// A compiled variant of a shader pass. The program remembers the last value of each uniform, so that only changes are sent to the driver.
/// </summary>
sealed unsafe class GlProgram
{
    /// <summary>The types of uniforms that materials can set.</summary>
    enum Kind : byte { Float, Vector2, Vector3, Vector4, Int, Matrix, Texture }

    /// <summary>A variable of the shader code that gets its value from a property.</summary>
    struct Uniform
    {
        /// <summary>Number by which OpenGL finds the uniform.</summary>
        public int Location;

        /// <summary>Id of the property with the value.</summary>
        public int Id;

        /// <summary>Number of elements in an array, otherwise 1.</summary>
        public int Length;
        public Kind Kind;

        /// <summary>The texture unit of a texture.</summary>
        public int Unit;

        /// <summary>
        /// For a uniform such as "_MainTex_TexelSize", the property id of the texture whose size it contains; otherwise -1.
        /// </summary>
        public int SizeOf;

        /// <summary>
        /// The value when the property was not set anywhere: a neutral scale and offset for names that end with "_ST", otherwise zero.
        /// </summary>
        public Vector4 Unset;

        /// <summary>The value that was sent to the driver last, if <see cref="HasLast"/> is true.</summary>
        public Vector4 Last;
        public bool HasLast;
    }

    /// <summary>Location of the first attribute with one value per instance. The attributes of the mesh come before it.</summary>
    const int FirstInstanceAttribute = (int)VertexAttribute.Count;

    /// <summary>Id of the uniform that <see cref="SetPlace"/> sets. All other uniforms get their values from properties.</summary>
    static readonly int placeId = ShaderProperty.Id("objectToWorld");

    readonly GlDevice device;
    readonly Shader shader;
    readonly GlName name;
    readonly Uniform[] uniforms;
    readonly int placeLocation = -1;

    /// <summary>The material whose values the program has, or null when a draw with values of its own has replaced them.</summary>
    Material? lastMaterial;

    /// <summary>The versions of all values when they were last applied. Nothing has to be applied again while they stay the same.</summary>
    (int Material, int Globals, int Epoch) lastVersions;

    /// <summary>Lists the uniforms of a linked program, and gives each texture its texture unit.</summary>
    GlProgram(GlDevice device, Shader shader, GlName name)
    {
        (this.device, this.shader, this.name) = (device, shader, name);
        var gl = device.Gl;
        device.Use(name.Id);
        var found = new List<Uniform>();
        var textureCount = 0;
        for (var i = 0u; i < gl.GetProgram(name.Id, ProgramPropertyARB.ActiveUniforms); i++)
        {
            var uniformName = gl.GetActiveUniform(name.Id, i, out var length, out var type);
            var location = gl.GetUniformLocation(name.Id, uniformName);
            // The values in the block "Frame" have no location of their own.
            if (location < 0) continue;
            // OpenGL names an array by its first element.
            var uniform = Describe(uniformName.Replace("[0]", ""), location, length, type);
            // The position of the object is not a property. SetPlace sets it for each draw.
            if (uniform.Id == placeId)
            {
                placeLocation = location;
                continue;
            }
            if (uniform.Kind == Kind.Texture)
            {
                // The last texture unit is not for shaders, but for changing textures.
                if (textureCount == GlDevice.WorkUnit) throw new NotSupportedException($"reads more than {GlDevice.WorkUnit} textures.");
                uniform.Unit = textureCount++;
                gl.Uniform1(location, uniform.Unit);
            }
            found.Add(uniform);
        }
        uniforms = [.. found];

        // Let the block "Frame" read from the buffer with the values that are the same for all draws. Shaders that use none of these values
        // do not have the block.
        const uint noBlock = uint.MaxValue;
        var block = gl.GetUniformBlockIndex(name.Id, "Frame");
        if (block != noBlock) gl.UniformBlockBinding(name.Id, block, GlFrameValues.Binding);
    }

    /// <summary>The attributes with one value per instance: their location, and the id of the property with the values.</summary>
    public (uint Attribute, int Id)[] InstanceValues { get; private init; } = [];

    /// <summary>Compiles a program from the code of its two stages. When the code has a mistake, logs it and returns null.</summary>
    public static GlProgram? Compile(GlDevice device, Shader shader, string vertex, string fragment)
    {
        var gl = device.Gl;
        var vertexStage = CompileStage(gl, ShaderType.VertexShader, vertex, shader);
        var fragmentStage = CompileStage(gl, ShaderType.FragmentShader, fragment, shader);
        if (vertexStage == 0 || fragmentStage == 0)
        {
            gl.DeleteShader(vertexStage);
            gl.DeleteShader(fragmentStage);
            return null;
        }
        var name = new GlName(device, GlKind.Program);
        gl.AttachShader(name.Id, vertexStage);
        gl.AttachShader(name.Id, fragmentStage);
        // Attributes that meshes do not have, such as a colour for each instance, get their values from shader properties.
        var instanceAttributes = LinkAndFindInstanceAttributes(gl, name.Id);
        gl.DeleteShader(vertexStage);
        gl.DeleteShader(fragmentStage);
        if (gl.GetProgram(name.Id, ProgramPropertyARB.LinkStatus) == 0)
        {
            Log.Error($"The shader '{shader.Name}' ({shader.FileName}) does not link: {gl.GetProgramInfoLog(name.Id).Trim()}");
            name.Dispose();
            return null;
        }
        // The constructor throws an exception when the shader has a uniform that materials cannot set.
        try
        {
            return new(device, shader, name)
            {
                InstanceValues = [.. instanceAttributes.Select((text, i) => ((uint)(FirstInstanceAttribute + i), ShaderProperty.Id(text)))],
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

    /// <summary>Sets the matrix that converts from the space of the mesh to world space.</summary>
    public void SetPlace(in Matrix matrix)
    {
        if (placeLocation < 0) return;
        fixed (Matrix* start = &matrix) device.Gl.UniformMatrix4(placeLocation, count: 1, transpose: false, (float*)start);
    }

    /// <summary>
    /// Sets all values of the shader. Each value comes from the first of these that has one: the draw, the material, the shader's defaults,
    /// the global values.
    /// </summary>
    public void Apply(Material material, PropertyTable? values)
    {
        // Nothing has to be done when the program still has the current values of this material, and when no other program has bound its
        // own textures since.
        var versions = (material.Table.Version, ShaderGlobals.Table.Version, GlDevice.Epoch);
        var isApplied = values is null && ReferenceEquals(lastMaterial, material) && lastVersions == versions && device.LastApplied == this;
        if (isApplied) return;
        for (var i = 0; i < uniforms.Length; i++)
        {
            ref var uniform = ref uniforms[i];
            if (uniform.Kind == Kind.Texture)
            {
                var texture = FindTexture(uniform.Id, material, values);
                device.Bind(uniform.Unit, texture.Upload(device));
            }
            else if (uniform.Length > 1 || uniform.Kind == Kind.Matrix)
            {
                SendMany(uniform, FindVectors(uniform.Id, material, values));
            }
            else
            {
                var value = FindVector(uniform, material, values);
                if (uniform.HasLast && uniform.Last == value) continue;
                uniform.HasLast = true;
                uniform.Last = value;
                Send(uniform, value);
            }
        }
        device.LastApplied = this;
        // After a draw with values of its own, the next draw has to set all values again, even with the same material.
        lastMaterial = values is null ? material : null;
        lastVersions = versions;
    }

    /// <summary>
    /// Returns the value of a property from the first of these that has one: the draw, the material, the shader's defaults, the global
    /// values. If none has, returns <paramref name="unset"/>.
    /// </summary>
    public Vector4 FindVector(int id, Material material, PropertyTable? values, Vector4 unset = default)
    {
        if (values is not null && values.TryGet(id, out Vector4 value)) return value;
        if (material.Table.TryGet(id, out value)) return value;
        if (shader.Defaults.TryGet(id, out value)) return value;
        return ShaderGlobals.Table.TryGet(id, out value) ? value : unset;
    }

    /// <summary>
    /// Returns the value of a uniform. This is the property with its name, or for a uniform such as "_MainTex_TexelSize" the size of the
    /// texture "_MainTex".
    /// </summary>
    Vector4 FindVector(in Uniform uniform, Material material, PropertyTable? values)
    {
        if (uniform.SizeOf < 0) return FindVector(uniform.Id, material, values, uniform.Unset);
        var texture = FindTexture(uniform.SizeOf, material, values);
        return new(texture.TexelSize, texture.Width, texture.Height);
    }

    /// <summary>
    /// Returns the texture of a property from the first of these that has one: the draw, the material, the shader's defaults, the global
    /// values. If it is missing or destroyed, returns the shader's default texture or a white one.
    /// </summary>
    Texture FindTexture(int id, Material material, PropertyTable? values)
    {
        var isDeclared = shader.Defaults.TryGet(id, out Texture? defaultTexture);
        var isFound = values is not null && values.TryGet(id, out Texture? texture) || material.Table.TryGet(id, out texture);
        // The default comes before the global value, so global textures are only used for properties that the shader does not declare.
        if (!isFound && !isDeclared) isFound = ShaderGlobals.Table.TryGet(id, out texture);
        if (isFound && texture != null) return texture;
        return defaultTexture ?? Texture2D.White;
    }

    /// <summary>Returns the vectors of an array or matrix property, or an empty span when they are not set anywhere.</summary>
    ReadOnlySpan<Vector4> FindVectors(int id, Material material, PropertyTable? values)
    {
        if (values is not null && values.TryGet(id, out ReadOnlySpan<Vector4> vectors)) return vectors;
        if (material.Table.TryGet(id, out vectors)) return vectors;
        return ShaderGlobals.Table.TryGet(id, out vectors) ? vectors : default;
    }

    /// <summary>Sends a single value to the driver, with as many components as the uniform has.</summary>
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

    /// <summary>Sends an array or a matrix to the driver. A matrix consists of four vectors.</summary>
    void SendMany(in Uniform uniform, ReadOnlySpan<Vector4> values)
    {
        if (values.IsEmpty) return;
        var isMatrix = uniform.Kind == Kind.Matrix;
        var count = (uint)Math.Min(uniform.Length, isMatrix ? values.Length / 4 : values.Length);
        fixed (Vector4* start = values)
        {
            if (isMatrix) device.Gl.UniformMatrix4(uniform.Location, count, transpose: false, (float*)start);
            else device.Gl.Uniform4(uniform.Location, count, (float*)start);
        }
    }

    /// <summary>
    /// Returns the description of a uniform. The end of its name can have a meaning: "_TexelSize" asks for the size of a texture, and "_ST"
    /// for the scale and offset of texture coordinates.
    /// </summary>
    static Uniform Describe(string name, int location, int length, UniformType type)
    {
        const string sizeSuffix = "_TexelSize", scaleSuffix = "_ST";
        var kind = KindOf(type, name);
        if (length > 1 && kind is not (Kind.Vector4 or Kind.Matrix))
            throw new NotSupportedException($"has the array '{name}', whose elements have to be vec4 or mat4.");
        var isSize = name.EndsWith(sizeSuffix, StringComparison.Ordinal);
        var isScale = name.EndsWith(scaleSuffix, StringComparison.Ordinal);
        return new()
        {
            Location = location,
            Id = ShaderProperty.Id(name),
            Length = length,
            Kind = kind,
            SizeOf = isSize ? ShaderProperty.Id(name[..^sizeSuffix.Length]) : -1,
            Unset = isScale ? new(1f, 1f, 0f, 0f) : default,
        };
    }

    /// <summary>Compiles the code of one stage and returns its OpenGL id. When the code has a mistake, logs it and returns 0.</summary>
    static uint CompileStage(GL gl, ShaderType type, string code, Shader shader)
    {
        var id = gl.CreateShader(type);
        gl.ShaderSource(id, code);
        gl.CompileShader(id);
        if (gl.GetShader(id, ShaderParameterName.CompileStatus) != 0) return id;
        Log.Error($"The shader '{shader.Name}' does not compile: {shader.Source.Explain(gl.GetShaderInfoLog(id))}");
        gl.DeleteShader(id);
        return 0;
    }

    /// <summary>Links a program and returns the names of its attributes with one value per instance.</summary>
    static string[] LinkAndFindInstanceAttributes(GL gl, uint program)
    {
        for (var i = 0u; i < (uint)VertexAttribute.Count; i++)
            gl.BindAttribLocation(program, i, ShaderSource.AttributeName((VertexAttribute)i));
        gl.LinkProgram(program);
        var instanceAttributes = FindInstanceAttributes(gl, program);
        if (instanceAttributes.Length == 0) return instanceAttributes;

        // Move these attributes behind those of the mesh and link again. The driver may have given them the location of mesh data that this
        // shader does not use.
        for (var i = 0; i < instanceAttributes.Length; i++)
            gl.BindAttribLocation(program, (uint)(FirstInstanceAttribute + i), instanceAttributes[i]);
        gl.LinkProgram(program);
        return instanceAttributes;
    }

    /// <summary>Returns the names of all attributes that a mesh does not have. They get one value per instance.</summary>
    static string[] FindInstanceAttributes(GL gl, uint program)
    {
        var found = new List<string>();
        for (var i = 0u; i < gl.GetProgram(program, ProgramPropertyARB.ActiveAttributes); i++)
        {
            var name = gl.GetActiveAttrib(program, i, out _, out _);
            var isBuiltIn = name.StartsWith("gl_", StringComparison.Ordinal);
            if (!isBuiltIn && !ShaderSource.IsVertexAttribute(name)) found.Add(name);
        }
        return [.. found];
    }

    static Kind KindOf(UniformType type, string name) => type switch
    {
        UniformType.Float => Kind.Float,
        UniformType.FloatVec2 => Kind.Vector2,
        UniformType.FloatVec3 => Kind.Vector3,
        UniformType.FloatVec4 => Kind.Vector4,
        UniformType.Int or UniformType.Bool => Kind.Int,
        UniformType.FloatMat4 => Kind.Matrix,
        UniformType.Sampler2D => Kind.Texture,
        _ => throw new NotSupportedException($"has the uniform '{name}' of the type {type}, which materials cannot set."),
    };
}
