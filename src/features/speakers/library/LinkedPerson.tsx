/*
 * Shows the person linked to a voiceprint as a button that opens a menu of all choices. The
 * component keeps no selection of its own: the link comes from `voiceprint`, and a choice goes to
 * `onChange`, so the button changes once the caller passes an updated voiceprint.
 */
import { useId } from 'react';
import { nameAmong } from '#features/people/edit/nameAmong.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { ChevronDownIcon } from '#ui/icons/icons.ts';
import { voiceprintName } from '../voiceprints/voiceprintName.ts';

interface LinkedPersonProps {
  voiceprint: Voiceprint;
  /** Undefined until the people have been loaded. */
  relations?: readonly ProfileRelation[];
  /**
   * Disables the button, as does a missing `relations`.
   */
  busy: boolean;
  /** Called with an empty id if the user chooses no person. */
  onChange: (relationId: string) => void;
}

/** Lets the user choose the person to whom a voiceprint belongs. */
export function LinkedPerson({ voiceprint, relations, busy, onChange }: LinkedPersonProps) {
  const { t } = useTranslation();
  // Ties the label to the button as a description, so the name of the person remains the button's
  // accessible name.
  const labelId = useId();
  // A missing link becomes '', which is the id of the choice for no person.
  const { linked_relation_id: link = '' } = voiceprint;
  const knownPeople = relations ?? [];
  const nameOf = nameAmong(t, knownPeople);
  const people = knownPeople.map((relation) => ({
    id: relation.relation_id,
    name: nameOf(relation),
  }));
  // The linked person may be absent from the list, for instance while it loads. With the link 'r9'
  // and no relations, the choices are '' and 'r9', and the button shows the voiceprint's name.
  // Without this entry it would be blank.
  if (link && !people.some(({ id }) => id === link))
    people.unshift({ id: link, name: voiceprintName(voiceprint) });
  const choices = [{ id: '', name: t('settings.vpNoRelation') }, ...people];
  return (
    <div className="flex items-center justify-between gap-3">
      <span id={labelId} className="text-muted">
        {t('settings.vpLinkedPerson')}
      </span>
      <DropdownMenu.Root modal={false}>
        <DropdownMenu.Trigger>
          <Button
            variant="outline"
            size="sm"
            className="min-w-0"
            aria-describedby={labelId}
            disabled={busy || !relations}
          >
            <span className="truncate">{choices.find(({ id }) => id === link)?.name}</span>
            <ChevronDownIcon size={14} />
          </Button>
        </DropdownMenu.Trigger>
        <DropdownMenu.Content align="end">
          <DropdownMenu.RadioGroup value={link} onValueChange={onChange}>
            {choices.map(({ id, name }) => (
              <DropdownMenu.RadioItem key={id} value={id}>
                {name}
              </DropdownMenu.RadioItem>
            ))}
          </DropdownMenu.RadioGroup>
        </DropdownMenu.Content>
      </DropdownMenu.Root>
    </div>
  );
}
