import { useState } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { FeedbackDialog } from '#features/feedback/FeedbackDialog.tsx';
import { useTranslation } from '#texts/texts.ts';
import { ChevronRightIcon, InfoIcon, MessageSquarePlusIcon } from '#ui/icons/icons.ts';
import { RowButton } from '../RowButton.tsx';
import { SettingsCard } from '../SettingsCard.tsx';
import { SettingsRow } from '../SettingsRow.tsx';
import { VersionRow } from './VersionRow.tsx';

export function AboutPanel() {
  const { t } = useTranslation();
  const [writing, setWriting] = useState(false);
  return (
    <SettingsCard>
      <SettingsRow
        icon={InfoIcon}
        label={t('userMenu.about')}
        value={t('settings.ui2.aboutHint')}
        action={
          <RowButton asChild>
            <Link to={appRoutes.info}>
              {t('settings.ui2.viewAbout')}
              <ChevronRightIcon size={14} />
            </Link>
          </RowButton>
        }
      />
      <SettingsRow
        icon={MessageSquarePlusIcon}
        label={t('feedback.entry')}
        value={t('settings.ui2.feedbackHint')}
        action={
          <RowButton aria-haspopup="dialog" onClick={() => setWriting(true)}>
            {t('settings.ui2.giveFeedback')}
            <ChevronRightIcon size={14} />
          </RowButton>
        }
      />
      <VersionRow />
      <FeedbackDialog personal open={writing} onClose={() => setWriting(false)} />
    </SettingsCard>
  );
}
