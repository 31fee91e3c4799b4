{
    "name": "Stage/Guild Flag",
    "include": ["./clip.glsl", "./picture.glsl", "./guildflag.glsl"],
    "queue": 3000,
    "blend": "alpha",
    "depthTest": "_ZTest",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "white", "_MaskTex": "black", "_Color1": [0.9, 0.85, 0.74, 1], "_Color2": [0.2, 0.42, 0.45, 1], "_ZTest": 4 }
}
