/*
 * Turns a list of references into chips or cards, with a preview for pictures whose file is at
 * hand. The caller owns the list: a click on a remove button only reports the index, and the chip
 * goes away when new `references` arrive.
 */
import { useCallback, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { normalizeUploadMimeType } from '#models/assets/uploadMimeType.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { FileIcon, ImageIcon, NotebookTextIcon, XIcon } from '#ui/icons/icons.ts';
import type { ChatInputReference } from '../input.ts';

/** Shows a preview of a picture that hasn't been uploaded yet. */
function ReferenceImagePreview({ file }: { file: File }) {
  // Holds the file that failed instead of a flag. If another file is passed in, the comparison
  // below fails and the new picture gets its own try.
  const [unreadable, setUnreadable] = useState<File>();
  // React calls this with the image element and runs the returned function when the element goes
  // away or `file` changes. `useCallback` keeps the function the same between renders; without it,
  // each render would revoke the URL and load the picture again.
  const show = useCallback(
    (image: HTMLImageElement) => {
      // The blob gets the normalized type, because the browser's `file.type` can be empty.
      const type = normalizeUploadMimeType(file.name, file.type, 'image');
      image.src = URL.createObjectURL(new Blob([file], { type }));
      // An object URL keeps its data in memory until it is revoked.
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

const icons = { moment: NotebookTextIcon, image: ImageIcon, file: FileIcon };

interface ReferenceChipsProps {
  references: readonly ChatInputReference[];
  /** The attached files, each at the same index as its reference. */
  files?: readonly File[];
  disabled?: boolean;
  /** Called with the index of the reference. */
  onRemove?: (index: number) => void;
  variant?: 'chip' | 'card';
}

/** Shows the files, moments and documents that are attached to a message. */
export function ReferenceChips({
  references,
  files = [],
  disabled = false,
  onRemove,
  variant = 'chip',
}: ReferenceChipsProps) {
  const { t } = useTranslation();
  return references.map((reference, index) => {
    const { kind, title, moment_id: momentId } = reference;
    const Icon = icons[kind];
    // An image without a file at its index falls back to the icon and title.
    const picture = kind === 'image' ? files[index] : undefined;
    // Without `onRemove` there is no button, which makes the list read-only.
    const remove = onRemove && (
      <IconButton
        className={cn(
          'vl-reach rounded-full p-0.5 text-muted transition-colors hover:text-ink',
          picture ? 'absolute top-0.5 right-0.5 bg-panel/90' : '-mr-1',
        )}
        tooltip={false}
        aria-label={t('chatInputReferences.remove', { title })}
        disabled={disabled}
        onClick={() => onRemove(index)}
      >
        <XIcon size={13} />
      </IconButton>
    );
    // The index keeps keys unique for duplicates: two files named `a.pdf` get `file a.pdf 0` and
    // `file a.pdf 1`.
    return (
      <span
        key={`${kind} ${momentId ?? title} ${index}`}
        data-subject={references.length}
        className={cn(
          'vl-chat-reference',
          variant === 'card' && 'vl-chat-reference--card',
          picture && 'vl-chat-reference--picture',
        )}
      >
        {picture ? (
          <ReferenceImagePreview file={picture} />
        ) : (
          <>
            <Icon size={variant === 'card' ? 16 : 13} className="shrink-0" />
            <span data-tooltip={title} className="truncate text-ink">
              {title}
            </span>
          </>
        )}
        {remove}
      </span>
    );
  });
}
