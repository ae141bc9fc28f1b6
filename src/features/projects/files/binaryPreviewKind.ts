export type BinaryPreviewKind = 'pdf' | 'image' | 'docx';

const kinds: [BinaryPreviewKind, RegExp][] = [
  ['pdf', /\.pdf$/i],
  ['image', /\.(png|jpe?g|gif|webp|bmp)$/i],
  ['docx', /\.docx$/i],
];

/** How a file is shown that is no text; nothing for a text. */
export const binaryPreviewKind = (path: string): BinaryPreviewKind | undefined =>
  kinds.find(([, extensions]) => extensions.test(path))?.[0];
