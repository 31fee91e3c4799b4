namespace Trelm.Shell;

/// <summary>Why the first scene can't go on by itself.</summary>
public enum DownLoadObbError { None = 0, NetWorkError = 1, GetBackDoorFileError = 2, GetObbFileLengthError = 3 }
