using System.Text;
using System.Text.RegularExpressions;

namespace Trelm.Engine;

/// <summary>The GLSL of a shader: the texts that it shares with others, then its own. Each is common text first, then sections opened by "#vertex" and "#fragment", with the name of a pass where they are for that pass alone.</summary>
sealed partial class ShaderSource
{
    // the line is that of the heading, before the text
    readonly record struct Section(string? Stage, string? Pass, int Line, string Text);

    const string PreludeFile = "shaders/prelude.glsl";

    /// <summary>Each file's lines count on from a round number of its own: drivers forget which text a mistake is in, but not the line.</summary>
    const int LinesOfFile = 10000;

    static readonly string prelude = ReadPrelude();

    readonly List<string> files = [PreludeFile];
    readonly List<Section> sections = [];

    /// <param name="firstLine">The lines of the file before this text, so that errors name the right place.</param>
    public void Add(string file, string text, int firstLine = 0)
    {
        var line = files.Count * LinesOfFile + firstLine;
        files.Add(file);
        var body = new StringBuilder();
        string? stage = null, pass = null;
        var start = line;
        foreach (var content in text.AsSpan().EnumerateLines())
        {
            line++;
            var opening = SectionLine().Match(content.ToString());
            if (!opening.Success)
            {
                body.Append(content).Append('\n');
                continue;
            }
            sections.Add(new(stage, pass, start, body.ToString()));
            body.Clear();
            stage = opening.Groups[1].Value;
            pass = opening.Groups[2].Length == 0 ? null : opening.Groups[2].Value;
            start = line;
        }
        sections.Add(new(stage, pass, start, body.ToString()));
    }

    /// <summary>The whole text of one stage of a pass, with the switches that are on.</summary>
    public string Compose(string stage, string pass, IEnumerable<string> defines)
    {
        var text = new StringBuilder("#version 410 core\n");
        text.Append("#define ").Append(stage.ToUpperInvariant()).Append(" 1\n");
        foreach (var define in defines) text.Append("#define ").Append(define).Append(" 1\n");
        text.Append("#line 1\n").Append(prelude);
        foreach (var section in sections)
            if ((section.Stage ?? stage) == stage && (section.Pass ?? pass) == pass)
                text.Append("#line ").Append(section.Line + 1).Append('\n').Append(section.Text);
        return text.ToString();
    }

    /// <summary>The name of a vertex attribute in our shaders.</summary>
    public static string AttributeName(VertexAttribute attribute) => attribute switch
    {
        VertexAttribute.Position => "position",
        VertexAttribute.Normal => "normal",
        VertexAttribute.Tangent => "tangent",
        VertexAttribute.Color => "color",
        VertexAttribute.Uv0 => "uv0",
        VertexAttribute.Uv1 => "uv1",
        VertexAttribute.Bones => "bones",
        _ => "weights",
    };

    public static bool IsVertexAttribute(string name)
    {
        for (var attribute = VertexAttribute.Position; attribute < VertexAttribute.Count; attribute++)
            if (AttributeName(attribute) == name) return true;
        return false;
    }

    /// <summary>Turns a driver's report into file and line; what is in no known form stays as it is.</summary>
    public string Explain(string report)
    {
        var place = ErrorPlace().Match(report);
        if (!place.Success) return $"{files[^1]}: {report.Trim()}";
        var (file, line) = Math.DivRem(int.Parse(place.Groups[1].Value), LinesOfFile);
        return $"{files[Math.Min(file, files.Count - 1)]} line {line}: {place.Groups[2].Value.Trim()}";
    }

    static string ReadPrelude()
    {
        using var reader = new StreamReader(typeof(ShaderSource).Assembly.GetManifestResourceStream(PreludeFile)!);
        return reader.ReadToEnd();
    }

    [GeneratedRegex(@"^\s*#(vertex|fragment)\b\s*([\w-]*)\s*$")]
    private static partial Regex SectionLine();

    // "0:12(5): error: ..." or "ERROR: 0:12: ..." or "0(12) : error ..."
    [GeneratedRegex(@"(?:^|\s)0[:(](\d+)[^:]*:\s*(.*)")]
    private static partial Regex ErrorPlace();
}
