import { useEffect, useState } from 'react';
import { ImageIcon } from '#ui/icons/icons.ts';
import { normalizeUploadMimeType } from '#records/assets/uploadMimeType.ts';

/** A small view of a picture that is still on the device. */
export function ReferenceImagePreview({ file }: { file: File }) {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    const type = normalizeUploadMimeType(file.name, file.type, 'image');
    const made = URL.createObjectURL(new Blob([file], { type }));
    setAddress(made);
    return () => URL.revokeObjectURL(made);
  }, [file]);
  return address ? (
    <img
      src={address}
      alt={file.name}
      className="size-full object-cover"
      onError={() => setAddress(undefined)}
    />
  ) : (
    <ImageIcon size={20} className="text-faint" />
  );
}
