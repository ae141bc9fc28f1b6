import { useState } from 'react';
import { FieldsSeenContext } from '#features/dictation/fieldsSeen.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import { LayersContext, type stackLayers } from '#ui/environment/useCloseByEscape.ts';
import { SheetContainerContext } from '#ui/sheet/sheetContainer.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { EmbeddedChat } from '../chat/EmbeddedChat.ts';

interface PanelChatProps {
  visible: boolean;
  /** Whether the panel is in a separate window. */
  inOwnWindow: boolean;
  /** The layers that Escape closes before the panel. */
  layers: ReturnType<typeof stackLayers>;
  /** The element for the chat's buttons. */
  actions: HTMLElement;
  defaultMoment?: MomentContext;
}

/** Shows the chat in the panel. Its dialogs, toasts and the Escape key work independently of the page. */
export function PanelChat({
  visible,
  inOwnWindow,
  layers,
  actions,
  defaultMoment,
}: PanelChatProps) {
  const [sheets, setSheets] = useState<HTMLElement | null>(null);
  return (
    <>
      <div ref={setSheets} />
      <SheetContainerContext value={(inOwnWindow && sheets) || undefined}>
        <LayersContext value={visible && !inOwnWindow ? layers : undefined}>
          <FieldsSeenContext value={visible}>
            <ToastProvider>
              <EmbeddedChat
                kind="panel"
                historyContainer={actions}
                defaultMomentReference={defaultMoment}
              />
            </ToastProvider>
          </FieldsSeenContext>
        </LayersContext>
      </SheetContainerContext>
    </>
  );
}
