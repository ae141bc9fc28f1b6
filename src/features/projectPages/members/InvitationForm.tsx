/*
 * Collects the role, lifetime and use limit of a new invitation link and hands them to the parent
 * in one object. The form only keeps the current choice; creating the link and reporting on it is
 * up to onCreate. The choice isn't reset after a creation, so the next link starts from the same
 * options.
 */
import { useState } from 'react';
import type { InvitedRole } from '#features/projects/memberRecords.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { LinkIcon } from '#ui/icons/icons.ts';
import { assignableRoles } from './assignableRoles.ts';

/**
 * The const assertion narrows the days to 1, 7 or 30, which types InvitationChoice. SelectField
 * works with strings here, so 7 is passed as '7' and onChange converts it back with Number. A new
 * value also needs its own text under projects.members.expiryDays.
 */
const expiryDays = [1, 7, 30] as const;
/** Options for how often an invitation can be used. 0 means without a limit. */
const maxUses = [0, 1, 5, 20];

export interface InvitationChoice {
  role: InvitedRole;
  /**
   * A number of days, not a date: the parent calculates the expiry when it creates the link.
   */
  days: (typeof expiryDays)[number];
  maxUses: number;
}

interface InvitationFormProps {
  /**
   * Locks the options and shows the button as loading.
   */
  creating: boolean;
  onCreate: (choice: InvitationChoice) => void;
}

/** Shows the options for a new invitation link. */
export function InvitationForm({ creating, onCreate }: InvitationFormProps) {
  const { t } = useTranslation();
  const [choice, setChoice] = useState<InvitationChoice>({ role: 'viewer', days: 7, maxUses: 0 });
  // Merges one changed field into the choice, so picking 30 days keeps the role and the use limit.
  const change = (changed: Partial<InvitationChoice>) => setChoice({ ...choice, ...changed });
  return (
    <div className="grid gap-3">
      {/* Lock the options while a link is created, because they tell the user afterwards what the new link allows. */}
      <fieldset disabled={creating} className="grid items-start gap-3 sm:grid-cols-3">
        <div className="grid gap-1.5">
          <SelectField
            label={t('projects.members.inviteRole')}
            value={choice.role}
            options={assignableRoles.map((role) => ({
              value: role,
              label: t(`projects.roles.${role}`),
            }))}
            onChange={(role) => change({ role })}
          />
          <p className="text-xs text-muted">{t(`projects.roleHints.${choice.role}`)}</p>
        </div>
        <SelectField
          label={t('projects.members.inviteExpiry')}
          value={`${choice.days}`}
          options={expiryDays.map((days) => ({
            value: `${days}`,
            label: t(`projects.members.expiryDays.${days}`),
          }))}
          onChange={(days) => change({ days: Number(days) as InvitationChoice['days'] })}
        />
        <SelectField
          label={t('projects.members.inviteMaxUses')}
          value={`${choice.maxUses}`}
          options={maxUses.map((uses) => ({
            value: `${uses}`,
            label: uses === 0 ? t('projects.members.unlimited') : `${uses}`,
          }))}
          onChange={(uses) => change({ maxUses: Number(uses) })}
        />
      </fieldset>
      <Button className="justify-self-end" loading={creating} onClick={() => onCreate(choice)}>
        <LinkIcon size={16} />
        {t('projects.members.invite')}
      </Button>
    </div>
  );
}
