namespace Trelm.Engine;

/// <summary>The kinds of objects on the graphics card.</summary>
enum GlKind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program }
