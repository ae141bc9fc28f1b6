/*
 * Builds the about section of the settings: a link to the information page, a button for the
 * feedback dialog, and the application version with its update check. Whether the dialog is open
 * is state of the panel, while the progress of an update check is read from the shared release
 * store. The result of a check started here comes back as a status, which the version row turns
 * into a toast where one is needed.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { FeedbackDialog } from '#features/feedback/FeedbackDialog.tsx';
import { isRecorderBusy } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useReleaseUpdateStore } from '#features/updates/releaseStore.ts';
import { getAppVersion, isNativeShell } from '#hosts/facts.ts';
import { getMobilePlatform } from '#hosts/mobile.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { ChevronRightIcon, InfoIcon, MessageSquarePlusIcon, PackageIcon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { RowButton } from '../RowButton.tsx';
import { SettingsCard } from '../SettingsCard.tsx';
import { SettingsRow } from '../SettingsRow.tsx';

/**
 * Shows the version everywhere, but the update button only in a native shell that is not on iOS.
 * The button is disabled while the store reports a check, so a second click can't start another
 * one.
 */
function VersionRow() {
  const { t } = useTranslation();
  const showToast = useToast();
  const checking = useReleaseUpdateStore((updates) => updates.checking);

  /** Checks for a new release. `UpdatePrompt` announces it, except during a recording, when a toast appears instead. */
  async function check(): Promise<void> {
    const { status } = await useReleaseUpdateStore.getState().check(true);
    // The order of the branches matters. Whatever is neither 'current' nor 'available' counts as a
    // failed check, so a status added later would also show the error toast. The last branch is
    // reached only with 'available'.
    if (status === 'current') showToast(t('update.upToDate'), 'info');
    else if (status !== 'available') showToast(t('update.checkFailed'), 'error');
    else if (isRecorderBusy(useRecorderStore.getState())) showToast(t('update.available'), 'info');
  }

  return (
    <SettingsRow
      icon={PackageIcon}
      label={t('settings.version')}
      value={getAppVersion()}
      action={
        // iPhones get updates only from the App Store.
        isNativeShell() &&
        getMobilePlatform() !== 'ios' && (
          <RowButton disabled={checking} onClick={check}>
            <AnimatedIcon kind="refresh" size={13} busy={checking} />
            {t(checking ? 'update.checking' : 'update.check')}
          </RowButton>
        )
      }
    />
  );
}

export function AboutPanel() {
  const { t } = useTranslation();
  // The feedback dialog is rendered all the time, and this flag opens and closes it.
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
