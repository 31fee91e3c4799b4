using System.Text;

namespace Trelm.Tools;

/// <summary>A column of a designers' table. It checks the cells of the column and writes them as Lua fields.</summary>
sealed class TableColumn
{
    /// <summary>The type of a column with texts that are translated. The scripts contain their localization keys.</summary>
    public const string Text = "lang";

    /// <summary>Number of spaces by which each level is indented.</summary>
    public const int Indent = 4;

    /// <summary>The types that are allowed for key columns and for the keys of dictionaries.</summary>
    public static readonly string[] KeyTypes = ["int", "uint", "string"];

    /// <summary>Stands for an error that needs no explanation besides the invalid cell and its type.</summary>
    const string NoDetails = "";

    static readonly string[] valueTypes = ["bool", "int", "uint", "float", "string"];
    static readonly string[] types = [.. valueTypes, Text, .. valueTypes.Select(static type => $"array<{type}>"), "dict"];
    static readonly string[] attributes = ["key", "client", "all", "index", "comment", "server"];

    /// <summary>
    /// The name of the column as a key in a Lua table, such as <c>name</c>, or <c>["2nd"]</c> if the name itself is not valid in Lua.
    /// </summary>
    readonly string field;

    /// <summary>
    /// The key under which a script shows a translated text next to its localization key, for example <c>name_debugLocalization</c> in
    /// <c>name='Unit#name#1', name_debugLocalization='Tank'</c>.
    /// </summary>
    readonly string readableTextField;

    /// <summary>Index of the column, starting at 0.</summary>
    readonly int number;

    /// <summary>The type of the elements of a list, or of the values of a dictionary. Empty for all other columns.</summary>
    readonly string element = "";

    /// <summary>The type of the keys of a dictionary. Empty for all other columns.</summary>
    readonly string key = "";

    /// <summary>
    /// The error in the type of a dictionary, or null when the type is valid. It is reported when the first cell is written, so a table
    /// without lines can have an invalid type.
    /// </summary>
    readonly string? typeFault;

    /// <summary>
    /// Checks the header of a column, and throws if it is invalid. Only an error in the type of a dictionary has to wait until the first
    /// cell is written (see <see cref="typeFault"/>).
    /// </summary>
    /// <param name="number">Index of the column, starting at 0.</param>
    public TableColumn(int number, string name, string attribute, string type)
    {
        if (name.Length == 0) throw new InvalidDataException($"error header error {number} {name}");
        // An attribute can have an addition, as in "client;export". Only the part before the semicolon has to be a known attribute.
        var mainAttribute = attribute.Split(';')[0];
        if (!attributes.Contains(mainAttribute)) throw new InvalidDataException($"error attributes error {number} {attribute}");
        var isKnownType = types.Contains(type) || type.StartsWith("dict", StringComparison.Ordinal);
        if (!isKnownType) throw new InvalidDataException($"error data types error {number} {type}");
        this.number = number;
        Name = name;
        Type = type;
        // With an addition, as in "key;export", a column is no key column but an ordinary one.
        IsKey = attribute == "key";
        IsWritten = mainAttribute is not ("comment" or "server");
        field = LuaSource.Field(name);
        readableTextField = LuaSource.Field(name + "_debugLocalization");
        if (type.StartsWith("array", StringComparison.Ordinal)) element = type["array<".Length..^1];
        if (!IsDictionary) return;

        // The type of a dictionary has the form "dict<key:value>".
        var parts = type.Length > "dict<>".Length ? type["dict<".Length..^1].Split(':') : [];
        if (parts.Length != 2)
        {
            typeFault = NoDetails;
            return;
        }
        key = parts[0];
        element = parts[1];
        if (!KeyTypes.Contains(key)) typeFault = "key type invalid";
        else if (!valueTypes.Contains(element)) typeFault = "val type invalid";
    }

    public string Name { get; }
    public string Type { get; }

    /// <summary>True when the attribute of the column is "key" and nothing else.</summary>
    public bool IsKey { get; }

    /// <summary>True when the scripts contain this column. Comments and columns for the server are left out.</summary>
    public bool IsWritten { get; }

    /// <summary>True when a cell contains a list or a dictionary.</summary>
    public bool IsList => element.Length > 0 || IsDictionary;

    bool IsDictionary => Type.StartsWith("dict", StringComparison.Ordinal);

    /// <summary>Writes a cell as a Lua field.</summary>
    /// <param name="line">The whole line, for error messages.</param>
    /// <returns>True when the cell contains a list or a dictionary that is not empty.</returns>
    public bool Write(StringBuilder to, int indent, ReadOnlySpan<char> cell, string line)
    {
        to.Append(' ', indent).Append(field).Append('=');
        if (IsList) return WriteList(to, indent, cell, line);
        if (Type == "string") to.AppendQuoted(cell, '\'');
        // An empty cell in a column of numbers stands for 0. In a column of booleans, TryAppend writes false for it.
        else if (cell.IsEmpty && Type != "bool") to.Append('0');
        else if (!to.TryAppend(Type, cell)) throw Fault(cell, NoDetails, line);
        to.Append(",\n");
        return false;
    }

    /// <summary>Writes a cell with a translated text as a Lua field that contains the localization key.</summary>
    /// <param name="shown">The text itself, which is written next to its key for people who read the script. Null leaves it out.</param>
    public void WriteText(StringBuilder to, int indent, string localizationKey, string? shown)
    {
        to.Append(' ', indent).Append(field).Append('=').AppendQuoted(localizationKey, '\'').Append(',');
        if (shown is not null) to.Append(' ').Append(readableTextField).Append('=').AppendQuoted(shown, '\'').Append(',');
        to.Append('\n');
    }

    /// <summary>Writes the elements of a list or dictionary, which are separated by ";". Returns true if there are any.</summary>
    bool WriteList(StringBuilder to, int indent, ReadOnlySpan<char> cell, string line)
    {
        if (typeFault is not null) throw Fault(cell, typeFault, line);
        to.Append("{\n");
        if (!cell.IsEmpty)
            foreach (var part in cell.Split(';'))
            {
                to.Append(' ', indent + Indent);
                var isValid = IsDictionary ? TryAppendEntry(to, cell[part]) : TryAppendElement(to, cell[part]);
                if (!isValid) throw Fault(cell, NoDetails, line);
                to.Append(",\n");
            }
        to.Append(' ', indent).Append("},\n");
        return !cell.IsEmpty;
    }

    /// <summary>Writes an element of a list. Returns false if it is invalid.</summary>
    bool TryAppendElement(StringBuilder to, ReadOnlySpan<char> text)
    {
        var isEmptyString = element == "string" && text.IsEmpty;
        return !isEmptyString && to.TryAppend(element, text);
    }

    /// <summary>Writes an entry of a dictionary, which has the form "key:value". Returns false if it is invalid.</summary>
    bool TryAppendEntry(StringBuilder to, ReadOnlySpan<char> text)
    {
        var colon = text.IndexOf(':');
        if (colon < 0) return false;
        var keyText = text[..colon];
        var valueText = text[(colon + 1)..];
        if (keyText.IsEmpty || valueText.IsEmpty || valueText.Contains(':')) return false;
        return to.Append('[').TryAppend(key, keyText) && to.Append("]=").TryAppend(element, valueText);
    }

    /// <summary>Creates the exception for an invalid cell.</summary>
    InvalidDataException Fault(ReadOnlySpan<char> cell, string detail, string line) => new(IsDictionary
        ? $"data error parse dict data error {number + 1} {Type} {cell} {detail} {line}"
        : $"data error parse {Type} data error {number + 1} {cell} {detail} {line}");
}
