/*
 * Edits the link of the current selection in a small form with a field for the address. Confirming
 * checks the address with `linkAddress` and either marks the field as invalid or sets the link.
 * Setting and removing both end with `onDone`, which leaves closing the form and placing the caret
 * to the caller.
 */
import type { Editor } from '@tiptap/core';
import { type FormEvent, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { CheckIcon, UnlinkIcon } from '#ui/icons/icons.ts';
import { linkAddress } from './linkAddress.ts';

interface MarkdownLinkFormProps {
  editor: Editor;
  onDone: () => void;
}

/** Asks for the address to which the selected text should link. */
export function MarkdownLinkForm({ editor, onDone }: MarkdownLinkFormProps) {
  const { t } = useTranslation();
  // Starts with the address of the link at the selection, or empty if there is none.
  const [address, setAddress] = useState(() => String(editor.getAttributes('link').href ?? ''));
  const [refused, setRefused] = useState(false);

  function submit(event: FormEvent) {
    event.preventDefault();
    // Submit events bubble, so a form around the editor would otherwise receive this one too.
    event.stopPropagation();
    const href = linkAddress(address);
    if (!href) {
      setRefused(true);
      return;
    }
    // If the selection covers part of a link, it is first extended to the whole link. Otherwise
    // the link would be split into two addresses.
    editor.chain().extendMarkRange('link').setLink({ href }).run();
    onDone();
  }

  function remove() {
    editor.chain().extendMarkRange('link').unsetLink().run();
    onDone();
  }

  return (
    <form noValidate className="vl-u2-md-bubble__link" onSubmit={submit}>
      <input
        ref={(field) => field?.focus({ preventScroll: true })}
        type="url"
        inputMode="url"
        placeholder="https://"
        aria-label={t('conference.editor.linkUrl')}
        aria-invalid={refused || undefined}
        title={refused ? t('conference.editor.invalidLink') : undefined}
        value={address}
        onChange={({ target }) => {
          setAddress(target.value);
          setRefused(false);
        }}
      />
      {editor.isActive('link') && (
        <IconButton
          className="vl-u2-md-bubble__key"
          aria-label={t('conference.editor.removeLink')}
          onClick={remove}
        >
          <UnlinkIcon size={16} />
        </IconButton>
      )}
      <IconButton type="submit" className="vl-u2-md-bubble__key" aria-label={t('common.confirm')}>
        <CheckIcon size={16} />
      </IconButton>
    </form>
  );
}
