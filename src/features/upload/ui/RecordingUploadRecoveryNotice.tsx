import { useOnlineState } from '#ui/environment/onlineState.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useRecordingUploadRecoveryNotices } from '../copies/notices.ts';
import { concernsUser } from './queueTotals.ts';

const RecoveryCard = lazyPart(
  'recovery-card',
  async () => (await import('./RecoveryCard.tsx')).RecoveryCard,
);

/** Offers to upload or download a recording that waits on this device for the user. */
export function RecordingUploadRecoveryNotice({ inline = false }: { inline?: boolean }) {
  const items = useRecordingUploadRecoveryNotices((notices) => notices.items);
  const isOnline = useOnlineState();
  const shown = items.find((item) => concernsUser(item, isOnline));
  if (!shown) return null;
  // Another recording is another message, also where the last one was put away.
  return (
    <RecoveryCard
      key={`${shown.id} ${shown.partial}`}
      shown={shown}
      items={items}
      inline={inline}
    />
  );
}
