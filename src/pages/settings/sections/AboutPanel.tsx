/*
 * Lists the way to the info page, the way to give feedback, and the version. The first row
 * navigates through a link, whereas the second opens a dialog on the spot. Whether that dialog is
 * open is the only state here: the button sets it and the dialog's `onClose` resets it.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '#app/paths.ts';
import { FeedbackDialog } from '#pages/FeedbackDialog.tsx';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { ChevronRightIcon, InfoIcon, MessageSquarePlusIcon } from '#ui/icons/icons.ts';
import { SettingsCard } from '../SettingsCard.tsx';
import { SettingsRow } from '../SettingsRow.tsx';
import { VersionRow } from './VersionRow.tsx';

export function AboutPanel() {
  const { t } = useTranslation();
  // True while the feedback dialog is open.
  const [writing, setWriting] = useState(false);
  // The dialog stays mounted and is controlled through `open`, so it must call `onClose` to
  // disappear. `asChild` lets the link take the look of the button.
  return (
    <SettingsCard>
      <SettingsRow
        icon={InfoIcon}
        label={t('userMenu.about')}
        value={t('settings.ui2.aboutHint')}
        action={
          <Button variant="ghost" size="sm" className="-mr-3" asChild>
            <Link to={appRoutes.info}>
              {t('settings.ui2.viewAbout')}
              <ChevronRightIcon size={14} />
            </Link>
          </Button>
        }
      />
      <SettingsRow
        icon={MessageSquarePlusIcon}
        label={t('feedback.entry')}
        value={t('settings.ui2.feedbackHint')}
        action={
          <Button
            variant="ghost"
            size="sm"
            className="-mr-3"
            aria-haspopup="dialog"
            onClick={() => setWriting(true)}
          >
            {t('settings.ui2.giveFeedback')}
            <ChevronRightIcon size={14} />
          </Button>
        }
      />
      <VersionRow />
      <FeedbackDialog personal open={writing} onClose={() => setWriting(false)} />
    </SettingsCard>
  );
}
