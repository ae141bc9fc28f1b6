/*
 * Lists the guests as cards that can be opened, moved and removed, and adds new ones. The parent
 * owns the guests, their keys and the open key, and learns of changes through callbacks. Edits
 * refer to a guest by index, while keys identify the card, whether it is open, and the guest who
 * receives a photo, so these stay correct when the order changes. Adding takes two steps, because
 * the key of a new guest is known only once the parent has passed a longer list.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { ConferenceParticipantAvatar } from '#features/conference/frame/ConferenceParticipant.tsx';
import type { ConferenceGuest } from '#features/conference/guests/frontMatter.ts';
import { type ConferenceGuestEdit, mostGuests } from '#features/conference/guests/guestEdit.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { ArrowDownIcon, ArrowUpIcon, ChevronDownIcon, PlusIcon } from '#ui/icons/icons.ts';
import { GuestFields } from './GuestFields.tsx';
import { pictureAddress } from './GuestPhotoField.tsx';

interface GuestListEditorProps {
  guests: ConferenceGuest[];
  /** The heading above the guests on the conference page. */
  label: string;
  /** A key for each guest, in the same order. */
  keys: string[];
  /**
   * Apart from adding a guest and changing the heading, an edit names a guest by the index in the
   * current `guests`.
   */
  onEdit: (edit: ConferenceGuestEdit) => void;
  /**
   * Takes a key because an upload takes time. If the first guest is moved down during the upload,
   * index 0 belongs to someone else by the end, but the key still finds the right guest.
   */
  onAvatar: (key: string, address: string) => void;
  /** The key of the guest whose card is open. */
  openKey?: string;
  /**
   * Called without a key to close the open card.
   */
  onSelect: (key?: string) => void;
}

interface GuestCardProps extends Pick<GuestListEditorProps, 'onEdit' | 'onAvatar'> {
  guest: ConferenceGuest;
  guestKey: string;
  /**
   * Changes when the guest is moved, unlike `guestKey`.
   */
  index: number;
  isLast: boolean;
  isOpen: boolean;
  onToggle: () => void;
}

function GuestCard({
  guest,
  guestKey,
  index,
  isLast,
  isOpen,
  onToggle,
  onEdit,
  onAvatar,
}: GuestCardProps) {
  const { t } = useTranslation();
  // Once opened, the fields stay mounted while the card is closed, so that an upload in them can finish.
  const wasOpen = useWasTrue(isOpen);
  const { name, role, organization, avatar_url } = guest;
  // An offset of -1 moves the guest up and 1 moves it down. The buttons are disabled at the ends
  // of the list, so with three guests the one at index 2 can't be sent to index 3.
  const move = (offset: number) => onEdit({ type: 'move', index, offset });
  return (
    <li className="vl-card p-3">
      <div className="flex items-center gap-1">
        <button
          type="button"
          aria-expanded={isOpen}
          className="flex min-w-0 flex-1 items-center gap-3 rounded-md text-start"
          onClick={onToggle}
        >
          <ConferenceParticipantAvatar
            participant={{ name, avatar_url: pictureAddress(avatar_url) }}
            size={36}
          />
          <span className="min-w-0 flex-1">
            <b className="block truncate font-semibold">
              {name || t('conference.editor.unnamedGuest')}
            </b>
            <small className="block truncate text-xs text-muted">
              {[role, organization].filter(Boolean).join(' · ')}
            </small>
          </span>
          <ChevronDownIcon size={16} className={isOpen ? 'rotate-180 text-faint' : 'text-faint'} />
        </button>
        <Button
          variant="ghost"
          size="icon-sm"
          tooltip
          aria-label={t('conference.editor.moveUp')}
          disabled={index === 0}
          onClick={() => move(-1)}
        >
          <ArrowUpIcon size={15} />
        </Button>
        <Button
          variant="ghost"
          size="icon-sm"
          tooltip
          aria-label={t('conference.editor.moveDown')}
          disabled={isLast}
          onClick={() => move(1)}
        >
          <ArrowDownIcon size={15} />
        </Button>
        <DeleteIconButton
          label={t('conference.editor.removeGuest')}
          onClick={() => onEdit({ type: 'remove', index })}
        />
      </div>
      {wasOpen && (
        <div hidden={!isOpen}>
          <GuestFields
            guest={guest}
            index={index}
            onEdit={onEdit}
            onAvatar={(address) => onAvatar(guestKey, address)}
          />
        </div>
      )}
    </li>
  );
}

/** Edits the guests of a conference. Only one card is open at a time. */
export function GuestListEditor({
  guests,
  label,
  keys,
  onEdit,
  onAvatar,
  openKey,
  onSelect,
}: GuestListEditorProps) {
  const { t } = useTranslation();
  // Remembers, from the click until the list has grown, that the next new key belongs to a guest
  // added here. It is a ref because changing it needn't render anything.
  const isAdding = useRef(false);
  // An effect event sees the latest `keys` and `onSelect`, so the effect below needn't depend on
  // them. The added guest is expected to have the last key.
  const openAdded = useEffectEvent(() => {
    if (isAdding.current) onSelect(keys.at(-1));
    isAdding.current = false;
  });
  // Runs on mounting and whenever the number of keys changes. When three keys become four after a
  // click on the add button, the fourth card opens. A removal runs it too, but opens nothing
  // because the flag is off, and a move doesn't run it.
  useEffect(() => openAdded(), [keys.length]);

  return (
    <div className="grid gap-3">
      <div className="flex items-center justify-between gap-2">
        <h4 className="font-semibold">
          {t('conference.editor.guests')}{' '}
          <span className="font-normal text-faint tabular-nums">{guests.length}</span>
        </h4>
        <Button
          variant="secondary"
          size="sm"
          disabled={guests.length >= mostGuests}
          onClick={() => {
            // The effect reads this after the parent has passed the longer list. At the limit the
            // button is disabled, so the flag isn't left on by a guest who can't be added.
            isAdding.current = true;
            onEdit({ type: 'add' });
          }}
        >
          <PlusIcon size={14} />
          {t('conference.editor.addGuest')}
        </Button>
      </div>
      <p className="text-xs text-muted">
        {t(guests.length > 0 ? 'conference.editor.guestHint' : 'conference.editor.noGuests')}
      </p>
      {guests.length > 0 && (
        <>
          <TextField
            label={t('conference.editor.guestGroupLabel')}
            placeholder={t('conference.editor.guestGroupPlaceholder')}
            value={label}
            onChange={({ target }) => onEdit({ type: 'label', value: target.value })}
          />
          <ul className="grid gap-2">
            {guests.map((guest, index) => {
              // There must be a key for each guest. With this key instead of the index, React
              // keeps a card's fields mounted when the guest is moved, and with them an upload
              // that is still running.
              const key = keys[index]!;
              // Selecting another card replaces the open key, which closes the former card.
              // Selecting the open card clears the key.
              return (
                <GuestCard
                  key={key}
                  guest={guest}
                  guestKey={key}
                  index={index}
                  isLast={index === guests.length - 1}
                  isOpen={key === openKey}
                  onToggle={() => onSelect(key === openKey ? undefined : key)}
                  onEdit={onEdit}
                  onAvatar={onAvatar}
                />
              );
            })}
          </ul>
        </>
      )}
    </div>
  );
}
