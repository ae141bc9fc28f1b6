/*
 * Renders one phone as a list item, with a delete button and the notification switches that its
 * platform offers. The row keeps no copy of the settings: a switch sends a request, and the device
 * from the reply goes to the parent through `onChange`, which has to pass it back as `device`
 * before the switch shows the new value. Both actions run through the same `save`, so `saving`
 * disables the switches and the delete button together.
 */
import { useId } from 'react';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ignoreNotFound, isNotFoundError } from '#transport/failures/errors.ts';
import { Switch } from '#ui/base/Switch.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { SmartphoneIcon } from '#ui/icons/icons.ts';
import type { Confirm } from '#ui/sheet/useConfirm.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { pushDevicesApi } from './api.ts';
import type { PushDevice, PushPreference } from './pushDevice.ts';
import { pushDeviceName } from './pushDeviceName.ts';

/**
 * An entry without `only` is shown for phones of either platform. A phone with the platform `fcm`
 * gets the first two switches, and one with `apns` gets all three.
 */
const preferences: { name: PushPreference; label: TextKey; only?: PushDevice['platform'] }[] = [
  { name: 'schedule_reminder_enabled', label: 'settings.scheduleReminders' },
  { name: 'routine_result_enabled', label: 'assistant.settings.routines.pushToggle' },
  {
    name: 'summary_completed_enabled',
    label: 'ui2.pushNotifications.summaryCompleted',
    only: 'apns',
  },
];

interface PushDeviceRowProps {
  device: PushDevice;
  confirm: Confirm;
  onChange: (device: PushDevice) => void;
  onRemoved: () => void;
}

/** Shows a phone, with a switch for each kind of notification. */
export function PushDeviceRow({ device, confirm, onChange, onRemoved }: PushDeviceRowProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const { saving, save } = useSaving();
  const { device_id, platform, app_version, schedule_reminder_enabled } = device;
  const name = pushDeviceName(device);

  /** Removes the phone from the list after this page or another device has unregistered it. */
  function handleRemoved(): void {
    onRemoved();
    showToast(t('settings.pushRemoved'), 'success');
  }

  // Flips one setting. The computed key comes last, so it wins when `preference` is
  // `schedule_reminder_enabled` itself: if that setting is `true`, the object first gets `true`
  // and then `false`, and `false` is sent. For the other settings, the reminder setting goes along
  // unchanged.
  const toggle = (preference: PushPreference) =>
    save(async () => {
      // Always send `schedule_reminder_enabled`, because the service would take a missing value for `false`.
      const preferences = { schedule_reminder_enabled, [preference]: !device[preference] };
      try {
        onChange(await pushDevicesApi.updatePushPreferences(device_id, preferences));
      } catch (failure) {
        // A phone that no longer exists counts as removed, not as a failed change. Other failures
        // have to be thrown again, so that `save` gets them together with its failure text.
        if (!isNotFoundError(failure)) throw failure;
        handleRemoved();
      }
    }, t('common.saveFailed'));

  async function remove(): Promise<void> {
    const isSure = await confirm({
      title: t('common.delete'),
      description: t('settings.pushRemoveDescription', { name }),
      confirmLabel: t('common.delete'),
      danger: true,
    });
    if (!isSure) return;
    await save(async () => {
      // A phone that is already unregistered still reaches `handleRemoved`. Any other failure
      // skips it, so the row stays in the list.
      await pushDevicesApi.unregisterPushDevice(device_id).catch(ignoreNotFound);
      handleRemoved();
    }, t('common.deleteFailed'));
  }

  return (
    <li className="px-4 py-2 text-sm">
      <div className="flex min-h-11 items-center gap-3">
        <SmartphoneIcon size={18} aria-hidden className="shrink-0 text-muted" />
        <p className="min-w-0 flex-1 wrap-anywhere">
          <span className="font-medium">{name}</span>
          {app_version && (
            <span className="ml-2 text-xs text-muted">
              {t('settings.ui2.appVersion', { version: app_version })}
            </span>
          )}
        </p>
        <DeleteIconButton
          className="vl-reach"
          title={t('common.delete')}
          label={t('common.deleteNamed', { name })}
          disabled={saving}
          onClick={() => void remove()}
        />
      </div>
      {preferences
        .filter(({ only }) => !only || only === platform)
        .map((preference) => (
          <PreferenceSwitch
            key={preference.name}
            label={t(preference.label)}
            checked={device[preference.name]}
            disabled={saving}
            onChange={() => void toggle(preference.name)}
          />
        ))}
    </li>
  );
}

interface PreferenceSwitchProps {
  label: string;
  checked: boolean;
  disabled: boolean;
  onChange: () => void;
}

function PreferenceSwitch({ label, ...toggle }: PreferenceSwitchProps) {
  // Ties the label to its switch. The id has to be generated, because the same settings appear
  // once for each phone on the page.
  const id = useId();
  return (
    <div className="flex min-h-11 items-center justify-between gap-4 pl-7.5">
      <label htmlFor={id} className="min-w-0 wrap-anywhere">
        {label}
      </label>
      <Switch id={id} {...toggle} />
    </div>
  );
}
