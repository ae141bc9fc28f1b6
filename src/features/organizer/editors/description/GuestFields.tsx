/*
 * Draws the form for one guest and turns each change into an edit for the parent, without keeping
 * any state of its own. An edit carries the index of the guest, and for an existing link also the
 * index of that link, so it refers to the lists as they are rendered now. The photo takes a
 * separate path through `onAvatar`, which receives just an address.
 */
import type {
  ConferenceGuest,
  ConferenceGuestField,
} from '#features/conference/guests/frontMatter.ts';
import { type ConferenceGuestEdit, mostGuestLinks } from '#features/conference/guests/guestEdit.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { PlusIcon } from '#ui/icons/icons.ts';
import { wholeAddress } from '../wholeAddress.ts';
import { GuestPhotoField } from './GuestPhotoField.tsx';

interface GuestFieldsProps {
  guest: ConferenceGuest;
  /**
   * The current position of the guest. An edit has nothing else that tells which guest it is for,
   * so an outdated index would change another guest.
   */
  index: number;
  onEdit: (edit: ConferenceGuestEdit) => void;
  /**
   * Receives no index, because an upload may end after the guests have been reordered. The caller
   * has to know whose photo it is.
   */
  onAvatar: (address: string) => void;
}

/**
 * The fields with a single line, in the order in which they are shown. `satisfies` checks each
 * field name and text key, while `as const` keeps their exact types. The biography and the topics
 * have their own text areas.
 */
const lines = [
  ['name', 'conference.editor.name'],
  ['role', 'conference.editor.role'],
  ['organization', 'conference.editor.organization'],
  ['title', 'conference.editor.titleField'],
] as const satisfies [ConferenceGuestField, TextKey][];

/**
 * The rows are keyed by position, as links are identified only by their index. When the first of
 * three links is removed, the third row disappears and the other two show the remaining links.
 */
function GuestLinks({ guest, index, onEdit }: Omit<GuestFieldsProps, 'onAvatar'>) {
  const { t } = useTranslation();
  // Typing in the address of the second link sends `linkIndex` 1 and the field "url". The address
  // is sent as typed and completed only when the user leaves the field, and the comparison there
  // avoids an edit that changes nothing.
  const change = (linkIndex: number, field: 'label' | 'url', value: string) =>
    onEdit({ type: 'link', index, linkIndex, field, value });
  return (
    <fieldset className="grid gap-2">
      <legend className="vl-label mb-1.5">{t('conference.editor.links')}</legend>
      {guest.links.map(({ label, url }, linkIndex) => (
        <div key={linkIndex} className="flex items-center gap-2">
          <TextField
            aria-label={t('conference.editor.linkLabel')}
            placeholder={t('conference.editor.linkLabel')}
            value={label}
            onChange={({ target }) => change(linkIndex, 'label', target.value)}
          />
          <TextField
            inputMode="url"
            aria-label={t('conference.editor.linkUrl')}
            placeholder="https://"
            value={url}
            onChange={({ target }) => change(linkIndex, 'url', target.value)}
            onBlur={() => {
              // Links without `https://` are not shown on the conference page, so add the missing part.
              if (wholeAddress(url) !== url) change(linkIndex, 'url', wholeAddress(url));
            }}
          />
          <DeleteIconButton
            label={t('conference.editor.removeLink')}
            onClick={() => onEdit({ type: 'removeLink', index, linkIndex })}
          />
        </div>
      ))}
      <Button
        variant="secondary"
        size="sm"
        className="justify-self-start"
        disabled={guest.links.length >= mostGuestLinks}
        onClick={() => onEdit({ type: 'addLink', index })}
      >
        <PlusIcon size={14} />
        {t('conference.editor.addLink')}
      </Button>
    </fieldset>
  );
}

/** Edits everything that a description says about a guest. */
export function GuestFields({ guest, index, onEdit, onAvatar }: GuestFieldsProps) {
  const { t } = useTranslation();
  // Serves the single-line fields and the biography. Topics are sent as an array with one item per
  // line instead, so an empty text area sends one empty string, not an empty array.
  const change = (field: ConferenceGuestField, value: string) =>
    onEdit({ type: 'field', index, field, value });
  // The name gets the focus if it is empty when the fields are mounted, as for a newly added
  // guest. Clearing the name later doesn't move the focus.
  return (
    <div className="grid gap-3 pt-3">
      <GuestPhotoField name={guest.name} value={guest.avatar_url} onChange={onAvatar} />
      <div className="grid gap-3 sm:grid-cols-2">
        {lines.map(([field, label]) => (
          <TextField
            key={field}
            autoFocus={field === 'name' && !guest.name}
            label={t(label)}
            value={guest[field]}
            onChange={({ target }) => change(field, target.value)}
          />
        ))}
      </div>
      <TextArea
        rows={4}
        label={t('conference.editor.bio')}
        value={guest.bio}
        onChange={({ target }) => change('bio', target.value)}
      />
      <TextArea
        rows={2}
        label={t('conference.editor.topics')}
        placeholder={t('conference.editor.topicsHint')}
        value={guest.topics.join('\n')}
        onChange={({ target }) =>
          onEdit({ type: 'topics', index, value: target.value.split('\n') })
        }
      />
      <GuestLinks guest={guest} index={index} onEdit={onEdit} />
    </div>
  );
}
