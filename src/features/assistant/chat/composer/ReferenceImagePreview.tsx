/*
 * Shows a local picture through a temporary object URL, or an icon if the browser can't display
 * it.
 */
import { useCallback, useState } from 'react';
import { normalizeUploadMimeType } from '#records/assets/uploadMimeType.ts';
import { ImageIcon } from '#ui/icons/icons.ts';

/** A small view of a picture that is still on the device. */
export function ReferenceImagePreview({ file }: { file: File }) {
  // Compared with the current `file`, so a failure doesn't carry over to the next picture.
  const [unreadable, setUnreadable] = useState<File>();
  // Stays the same function until `file` changes, so the URL isn't recreated on each render.
  const show = useCallback(
    (image: HTMLImageElement) => {
      const type = normalizeUploadMimeType(file.name, file.type, 'image');
      image.src = URL.createObjectURL(new Blob([file], { type }));
      return () => URL.revokeObjectURL(image.src);
    },
    [file],
  );
  return unreadable === file ? (
    <ImageIcon size={20} className="text-faint" />
  ) : (
    <img
      ref={show}
      alt={file.name}
      className="size-full object-cover"
      onError={() => setUnreadable(file)}
    />
  );
}
