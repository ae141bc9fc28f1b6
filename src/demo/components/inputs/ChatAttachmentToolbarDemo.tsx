/*
 * Connects two variants of the attachment picker to one hidden file field. A picker calls `pick`,
 * which opens the browser's file dialog; the field's `change` event then leads to `handleFiles`,
 * which checks the files and stores them for the chips. The files stay in local state and are not
 * uploaded here.
 */
import { useRef, useState } from 'react';
import { AttachmentPicker } from '#features/assistant/chat/composer/AttachmentPicker.tsx';
import { ReferenceChips } from '#features/assistant/chat/composer/ReferenceChips.tsx';
import { maxAttachments } from '#features/assistant/chat/send/turnReferences.ts';
import { useTranslation } from '#i18n/texts.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { useToast } from '#ui/toast/useToast.ts';
import '#features/assistant/chat/chat.css';

/** Shows the buttons that attach files to a chat message, and the chosen files. */
export function ChatAttachmentToolbarDemo() {
  const { t } = useTranslation();
  const showToast = useToast();
  const chooser = useRef<HTMLInputElement>(null);
  // The chips report the index of a removed file, so two files with the same name can be removed
  // separately.
  const [files, setFiles] = useState<File[]>([]);

  function pick(imagesOnly: boolean) {
    // Set on the element directly, because the dialog opens in the next statement. A state update
    // would reach the element only after a later render.
    chooser.current!.accept = assetFileRules.accept[imagesOnly ? 'image' : 'all'];
    chooser.current!.click();
  }
  function handleFiles(input: HTMLInputElement) {
    // The `accept` attribute only guides the dialog, and users can often choose other files
    // anyway, so the rules are applied again here. Read the files before the field is cleared,
    // because clearing it also empties its file list.
    const { files: admitted, skippedKey } = assetFileRules.admit(input.files ?? []);
    if (skippedKey) showToast(t(skippedKey), 'error');
    // Replaces the earlier choice instead of adding to it, and keeps no more than `maxAttachments`
    // files.
    setFiles(admitted.slice(0, maxAttachments));
    // Clear the field. Otherwise, the browser fires no `change` event when the user chooses the same file again.
    input.value = '';
  }

  return (
    <div className="grid content-start gap-3">
      <input
        ref={chooser}
        type="file"
        multiple
        hidden
        accept={assetFileRules.accept.all}
        onChange={({ currentTarget }) => handleFiles(currentTarget)}
      />
      <div className="flex items-center gap-3" lang="zh-CN">
        聊天附件
        <AttachmentPicker disabled={false} onPick={pick} />
        <fieldset aria-label="线程附件工具栏" className="flex gap-1">
          <AttachmentPicker toolbar disabled={false} onPick={pick} />
        </fieldset>
      </div>
      <div className="flex flex-wrap gap-1.5 empty:hidden">
        <ReferenceChips
          files={files}
          references={files.map((file) => ({
            kind: assetFileRules.isImage(file) ? 'image' : 'file',
            title: file.name,
          }))}
          onRemove={(removed) => setFiles(files.filter((_, index) => index !== removed))}
        />
      </div>
    </div>
  );
}
