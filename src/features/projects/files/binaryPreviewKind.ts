export type BinaryPreviewKind = 'pdf' | 'image' | 'docx';

const kinds: [BinaryPreviewKind, RegExp][] = [
  ['pdf', /\.pdf$/i],
  ['image', /\.(png|jpe?g|gif|webp|bmp)$/i],
  ['docx', /\.docx$/i],
];

/** Returns how to preview a file that isn't a text. Undefined for texts. */
export const binaryPreviewKind = (path: string): BinaryPreviewKind | undefined =>
  kinds.find(([, extensions]) => extensions.test(path))?.[0];
