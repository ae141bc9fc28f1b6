import { useOnlineState } from '#ui/environment/onlineState.ts';
import { useRecordingUploadRecoveryNotices } from '../copies/notices.ts';
import { concernsUser } from './queueTotals.ts';
import { RecoveryCard } from './RecoveryCard.tsx';

/** Lets the user upload or download a recording that is waiting on this device. */
export function RecordingUploadRecoveryNotice({ inline = false }: { inline?: boolean }) {
  const items = useRecordingUploadRecoveryNotices((notices) => notices.items);
  const isOnline = useOnlineState();
  const shown = items.find((item) => concernsUser(item, isOnline));
  if (!shown) return null;
  // With a new key, the card opens again for the next recording, even if the user has closed the card.
  return <RecoveryCard key={shown.id} shown={shown} items={items} inline={inline} />;
}
