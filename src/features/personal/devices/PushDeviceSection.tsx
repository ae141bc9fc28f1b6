/*
 * Loads the user's phones and renders a row for each, or an empty state if there are none. The
 * list is owned here and not by the rows: a row hands its updated device to `put`, and a removed
 * phone is dropped by its id.
 */
import { useTranslation } from '#i18n/texts.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { BellIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useOwnList } from '#ui/status/useOwnList.ts';
import { pushDevicesApi } from './api.ts';
import { PushDeviceRow } from './PushDeviceRow.tsx';

/** Lists the phones that get push notifications, with the settings of each phone. */
export function PushDeviceSection() {
  const { t } = useTranslation();
  // The second function tells which entry a device belongs to. It has to return the same
  // `device_id` that is passed to `drop` below.
  const { list, put, drop } = useOwnList(
    () => pushDevicesApi.listPushDevices(),
    ({ device_id }) => device_id,
  );
  // One dialog serves all rows. It is rendered outside `LoadedView`, so it doesn't depend on what
  // the list currently shows.
  const [confirm, dialog] = useConfirm();
  return (
    <PageSection>
      <LoadedView loaded={list} variant="inline" placeholder={<Skeleton variant="rows" rows={3} />}>
        {(devices) =>
          devices.length === 0 ? (
            <EmptyState
              compact
              icon={BellIcon}
              title={t('settings.pushDevicesEmpty')}
              hint={t('settings.pushDevicesEmptyHint')}
            />
          ) : (
            <ul aria-label={t('settings.pushDevices')} className="vl-card divide-y divide-line">
              {devices.map((device) => (
                <PushDeviceRow
                  key={device.device_id}
                  device={device}
                  confirm={confirm}
                  onChange={put}
                  onRemoved={() => drop(device.device_id)}
                />
              ))}
            </ul>
          )
        }
      </LoadedView>
      {dialog}
    </PageSection>
  );
}
