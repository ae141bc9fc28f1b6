import { type ReactElement, useCallback, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import type { ProfileChatReference } from '../chat/records.ts';
import { openBesidePage } from '../reviewPane.ts';
import { ReferenceDialog } from './ReferenceDialog.tsx';

interface ReferenceView {
  messageId: string;
  references: ProfileChatReference[];
  /** The answer stands in a thread of the workspace. */
  thread?: boolean;
}

/** Shows what an answer cites: beside the thread where there is room for it, else in a dialog. */
export function useReferenceView({
  messageId: key,
  references,
  thread = false,
}: ReferenceView): [open: (index?: number) => void, dialog: ReactElement] {
  const { t } = useTranslation();
  const [shown, setShown] = useState<number>();
  const open = useCallback(
    (index = 0) => {
      const title = t('chat.references', { n: references.length });
      const item = { kind: 'sources', key, title, references, index } as const;
      if (!thread || !openBesidePage(item)) setShown(index);
    },
    [t, key, references, thread],
  );
  const dialog = (
    <ReferenceDialog
      open={shown !== undefined}
      references={references}
      initialIndex={shown}
      onClose={() => setShown(undefined)}
    />
  );
  return [open, dialog];
}
