/*
 * Shows the version of the application and, in native shells other than on iOS, a button that
 * checks for a newer release. The check belongs to the shared release store, whose `checking` flag
 * disables the button, animates its icon and changes its text.
 */
import { getAppVersion, isNativeShell } from '#hosts/facts.ts';
import { getMobilePlatform } from '#hosts/mobile.ts';
import { useReleaseUpdateStore } from '#features/updates/releaseStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { PackageIcon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { RowButton } from '../RowButton.tsx';
import { SettingsRow } from '../SettingsRow.tsx';

export function VersionRow() {
  const { t } = useTranslation();
  const showToast = useToast();
  const checking = useReleaseUpdateStore((updates) => updates.checking);

  /** A newer release announces itself. */
  async function check(): Promise<void> {
    const { status } = await useReleaseUpdateStore.getState().check(true);
    // An available release gets no toast here. Any status other than 'current' and 'available' is
    // reported as a failed check, so a new kind of status would need its own branch before the
    // second one.
    if (status === 'current') showToast(t('update.upToDate'), 'info');
    else if (status !== 'available') showToast(t('update.checkFailed'), 'error');
  }

  return (
    <SettingsRow
      icon={PackageIcon}
      label={t('settings.version')}
      value={getAppVersion()}
      action={
        // An iPhone gets its applications from its own shop.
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
