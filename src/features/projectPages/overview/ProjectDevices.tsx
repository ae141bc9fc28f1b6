/*
 * Shows a row for each computer in the project's bound_devices and lets the user remove it after a
 * question. The desktop store tells which row is this computer and whether its channel is online,
 * which the project's record alone can't tell. After a removal, the project is patched with the
 * shorter list instead of being loaded again.
 */
import { projectApi } from '#features/projects/api.ts';
import { removeThisDevice } from '#features/projects/device/binding.ts';
import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { patchProject } from '#features/projects/patchProject.ts';
import type { ProjectDeviceRecord, ProjectRecord } from '#features/projects/records.ts';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { LaptopIcon, MonitorIcon } from '#ui/icons/icons.ts';
import { unlessGone } from '../frame/unlessGone.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';

/** Lists the computers that have a folder for the project. */
export function ProjectDevices({ project }: { project: ProjectRecord }) {
  const { t } = useTranslation();
  // Taken without a selector, so the list renders again after any change to this store.
  const { device, bindings, channel } = useDesktopProjectStore();
  const { changeIfSure, dialog } = useProjectChanges();
  const { project_id, bound_devices } = project;
  // While the store has no device, the comparison is with undefined, so no computer is marked as
  // this one.
  const isHere = ({ device_id }: ProjectDeviceRecord) => device_id === device?.deviceId;

  const remove = (removed: ProjectDeviceRecord) =>
    changeIfSure(
      {
        title: t('projects.overview.removeDeviceTitle', { name: removed.device_name }),
        description: t('projects.overview.removeDeviceDescription'),
        confirmLabel: t('projects.overview.removeDevice'),
      },
      {
        async work() {
          // This computer is removed through removeThisDevice if it has a binding. If it's listed
          // but has no binding here, it's removed through the service like any other computer.
          await unlessGone(
            isHere(removed) && bindings[project_id]
              ? removeThisDevice(project_id)
              : projectApi.removeProjectDevice(project_id, removed.device_id),
          );
          // Compares by identity, which works because removed comes from this same array. With [a,
          // b, c] and b removed, [a, c] remains.
          const remainingDevices = bound_devices.filter((each) => each !== removed);
          patchProject(project_id, { bound_devices: remainingDevices });
        },
        done: 'projects.overview.deviceRemoved',
      },
    );

  if (bound_devices.length === 0)
    return <p className="text-sm text-muted">{t('projects.overview.devicesEmpty')}</p>;
  // This computer counts as online if either the record or the store's channel says so, so a
  // record with online: false doesn't hide a channel that is open now. For other computers, the
  // record decides.
  return (
    <>
      <ul
        aria-label={t('projects.overview.devices')}
        className="vl-card divide-y divide-line text-sm"
      >
        {bound_devices.map((each) => (
          <DeviceRow
            key={each.device_id}
            device={each}
            isHere={isHere(each)}
            isOnline={each.online || (isHere(each) && channel === 'online')}
            onRemove={() => void remove(each)}
          />
        ))}
      </ul>
      {dialog}
    </>
  );
}

interface DeviceRowProps {
  device: ProjectDeviceRecord;
  isHere: boolean;
  isOnline: boolean;
  onRemove: () => void;
}

function DeviceRow({ device, isHere, isOnline, onRemove }: DeviceRowProps) {
  const { t } = useTranslation();
  // Any platform other than 'macos' gets the monitor icon, including one that isn't known here.
  const Icon = device.platform === 'macos' ? LaptopIcon : MonitorIcon;
  const { last_seen_at } = device;
  // Stays empty if the computer has no last_seen_at, and the row then leaves out the separator as
  // well.
  const lastSeen =
    last_seen_at && t('projects.overview.lastSeen', { date: formatDateTime(last_seen_at) });
  return (
    <li className="flex items-center gap-3 px-4 py-3">
      <Icon size={18} className="shrink-0 text-muted" />
      <div className="min-w-0 flex-1">
        <div className="flex items-center gap-2">
          <span className="truncate font-medium">{device.device_name}</span>
          {isHere && <Badge>{t('projects.overview.thisDevice')}</Badge>}
        </div>
        <p className="text-xs text-muted">
          <span className={isOnline ? 'text-success' : undefined}>
            {t(isOnline ? 'projects.overview.online' : 'projects.overview.offline')}
          </span>
          {lastSeen && ` · ${lastSeen}`}
        </p>
      </div>
      <DeleteIconButton label={t('projects.overview.removeDevice')} onClick={onRemove} />
    </li>
  );
}
