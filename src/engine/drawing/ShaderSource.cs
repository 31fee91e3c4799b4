using System.Text;
using System.Text.RegularExpressions;

namespace Trelm.Engine;

/// <summary>
/// The GLSL code of a shader: first the included texts, then the text of the shader file. Each text starts with a common part for both
/// stages, which is followed by sections that begin with a line "#vertex" or "#fragment". A pass name on this line limits the section to
/// one pass.
/// </summary>
sealed partial class ShaderSource
{
    /// <summary>
    /// A part of a text. Stage and Pass are null when the section belongs to all of them. The text starts in the line after the heading.
    /// </summary>
    readonly record struct Section(string? Stage, string? Pass, int HeadingLine, string Text);

    const string PreludeFile = "shaders/prelude.glsl";

    /// <summary>
    /// Distance between the line numbers of successive files, so that a line number also tells the file: line 20015 is line 15 of the file
    /// with index 2. Drivers report the line of a mistake reliably, but not the file.
    /// </summary>
    const int LinesPerFile = 10000;

    static readonly string prelude = ReadPrelude();

    /// <summary>The names of all texts in the order of the code, for error messages.</summary>
    readonly List<string> files = [PreludeFile];
    readonly List<Section> sections = [];

    /// <summary>Adds a text to the end of the code.</summary>
    /// <param name="linesBefore">Number of lines in the file before this text, so that error messages name the right line.</param>
    public void Add(string file, string text, int linesBefore = 0)
    {
        var line = files.Count * LinesPerFile + linesBefore;
        files.Add(file);
        string? stage = null, pass = null;
        var headingLine = line;
        var body = new StringBuilder();
        foreach (var content in text.AsSpan().EnumerateLines())
        {
            line++;
            var heading = SectionLine().Match(content.ToString());
            if (!heading.Success)
            {
                body.Append(content).Append('\n');
                continue;
            }
            // A heading ends the section before it and begins the next one.
            sections.Add(new(stage, pass, headingLine, body.ToString()));
            body.Clear();
            stage = heading.Groups[1].Value;
            pass = heading.Groups[2].Length == 0 ? null : heading.Groups[2].Value;
            headingLine = line;
        }
        sections.Add(new(stage, pass, headingLine, body.ToString()));
    }

    /// <summary>
    /// Returns the complete code for one stage ("vertex" or "fragment") of a pass. The given names are defined for #ifdef.
    /// </summary>
    public string Compose(string stage, string pass, IEnumerable<string> defines)
    {
        var text = new StringBuilder("#version 410 core\n");
        text.Append("#define ").Append(stage.ToUpperInvariant()).Append(" 1\n");
        foreach (var define in defines) text.Append("#define ").Append(define).Append(" 1\n");
        // "#line" tells the compiler how to number the following lines in its error messages.
        text.Append("#line 1\n").Append(prelude);
        foreach (var section in sections)
        {
            var isForStage = section.Stage is null || section.Stage == stage;
            var isForPass = section.Pass is null || section.Pass == pass;
            if (isForStage && isForPass) text.Append("#line ").Append(section.HeadingLine + 1).Append('\n').Append(section.Text);
        }
        return text.ToString();
    }

    /// <summary>Returns the name of a vertex attribute in shader code.</summary>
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

    /// <summary>Returns true when shader code uses this name for data of the mesh.</summary>
    public static bool IsVertexAttribute(string name)
    {
        for (var attribute = VertexAttribute.Position; attribute < VertexAttribute.Count; attribute++)
            if (AttributeName(attribute) == name) return true;
        return false;
    }

    /// <summary>
    /// Converts an error message of the driver to one with file name and line. Messages in an unknown format only get the file name.
    /// </summary>
    public string Explain(string report)
    {
        var match = ErrorPlace().Match(report);
        // The last file is the shader file itself. The others are texts that it includes.
        if (!match.Success) return $"{files[^1]}: {report.Trim()}";
        var reportedLine = int.Parse(match.Groups[1].Value);
        var message = match.Groups[2].Value.Trim();
        // The number also contains the index of the file, see LinesPerFile.
        var (file, line) = Math.DivRem(reportedLine, LinesPerFile);
        return $"{files[Math.Min(file, files.Count - 1)]} line {line}: {message}";
    }

    static string ReadPrelude()
    {
        using var reader = new StreamReader(typeof(ShaderSource).Assembly.GetManifestResourceStream(PreludeFile)!);
        return reader.ReadToEnd();
    }

    [GeneratedRegex(@"^\s*#(vertex|fragment)\b\s*([\w-]*)\s*$")]
    private static partial Regex SectionLine();

    // Drivers use different formats: "0:12(5): error: ...", "ERROR: 0:12: ..." or "0(12) : error ...".
    [GeneratedRegex(@"(?:^|\s)0[:(](\d+)[^:]*:\s*(.*)")]
    private static partial Regex ErrorPlace();
}
