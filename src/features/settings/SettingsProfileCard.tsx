/*
 * Lays out the profile card from its props: picture, name and edit button. It keeps no state and
 * saves nothing, as a click on the button goes back to the parent.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PencilIcon } from '#ui/icons/icons.ts';
import { SettingsCard } from './SettingsCard.tsx';

interface SettingsProfileCardProps {
  name: string;
  /**
   * A finished element, so the parent decides whether the picture can be clicked.
   */
  avatar: ReactNode;
  editLabel: string;
  glass?: boolean;
  /**
   * Expected to open a dialog, because the button announces one through aria-haspopup.
   */
  onEdit: () => void;
}

/** Shows the user's name and picture. */
export function SettingsProfileCard({
  name,
  avatar,
  editLabel,
  glass,
  onEdit,
}: SettingsProfileCardProps) {
  const { t } = useTranslation();
  return (
    <SettingsCard glass={glass}>
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2 p-4">
        {avatar}
        <div className="min-w-0 flex-1 basis-[6rem]">
          <p className="text-xs text-muted">{t('settings.personalDetails')}</p>
          <h3 className="truncate text-lg font-semibold">{name}</h3>
        </div>
        <Button variant="secondary" size="sm" aria-haspopup="dialog" onClick={onEdit}>
          <PencilIcon size={14} />
          {editLabel}
        </Button>
      </div>
    </SettingsCard>
  );
}
