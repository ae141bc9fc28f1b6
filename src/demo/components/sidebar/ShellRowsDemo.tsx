/*
 * Builds a sample workspace sidebar next to its collapsed mode switch, a meeting chip and the
 * import demo. The recording flag comes from the parent and goes back through `onRecording`, while
 * the workspace mode is held here. The mode decides both what the first row does and whether the
 * recording history or the project rows fill the scroll area. The recording flag also changes the
 * look of the first row and the status of the chip.
 */
import { useState } from 'react';
import { WorkspaceMeetingChip } from '#features/assistant/chat/composer/WorkspaceMeetingChip.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { ShellRow } from '#shell/sidebar/ShellRow.tsx';
import type { WorkspaceMode } from '#shell/sidebar/workspaceMode.ts';
import { WorkspaceModeSwitch } from '#shell/sidebar/WorkspaceModeSwitch.tsx';
import { Button } from '#ui/base/Button.tsx';
import { AudioLinesIcon, PlusIcon, SearchIcon, SquarePenIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { ProjectRowsDemo } from './ProjectRowsDemo.tsx';
import { RecordHistoryDemo } from './RecordHistoryDemo.tsx';
import { RecordingImportDemo } from './RecordingImportDemo.tsx';
import '#features/assistant/chat/chat.css';
import '#shell/sidebar/rows.css';

/**
 * The parent owns the flag, so a click on a row shows up only after the parent has stored the
 * value and passed it down again.
 */
interface ShellRowsDemoProps {
  recording: boolean;
  onRecording: (recording: boolean) => void;
}

/**
 * The time is fixed text and does not count, which keeps the preview the same on each render.
 */
const Clock = () => (
  <span className="flex shrink-0 items-center gap-1.5 text-xs text-muted tabular-nums">
    <span className="size-1.5 rounded-full bg-danger" />
    1:24
  </span>
);

/** Shows the sidebar's first row, which starts a thread or a recording, or opens the running recording. */
function ActionRow({ mode, recording, onRecording }: ShellRowsDemoProps & { mode: WorkspaceMode }) {
  const { t } = useTranslation();
  // In work mode the row reports `false` on a click, so starting a new thread also ends a
  // simulated recording.
  if (mode === 'work')
    return (
      <ShellRow
        collapsed={false}
        icon={SquarePenIcon}
        label={t('ui2.shell.commands.newThread')}
        shortcut="Mod+N"
        onClick={() => onRecording(false)}
      />
    );
  // One row serves both recording states: idle, it shows a plus and the new recording label; while
  // recording, it shows the wave icon, the return label and the clock. A click reports `true` in
  // both cases, so returning to a running recording leaves the flag as it is.
  return (
    <ShellRow
      collapsed={false}
      icon={recording ? AudioLinesIcon : PlusIcon}
      label={t(recording ? 'record.returnToLive' : 'ui2.shell.workspace.newRecording')}
      trailing={recording && <Clock />}
      onClick={() => onRecording(true)}
    />
  );
}

/**
 * Keeps two independent flags: `present` swaps the chip for a button that adds it again, and
 * `open` toggles the note below the chip. Removing the chip does not reset `open`, so a note that
 * was open shows again once the chip is back.
 */
function ThreadChip({ recording }: { recording: boolean }) {
  const [present, setPresent] = useState(true);
  const [open, setOpen] = useState(false);
  if (!present)
    return (
      <Button variant="ghost" size="sm" onClick={() => setPresent(true)}>
        添加会议引用
      </Button>
    );
  return (
    <>
      <WorkspaceMeetingChip
        title="本周产品讨论"
        status={recording ? '实时' : '已结束'}
        disabled={false}
        onOpen={() => setOpen(!open)}
        onRemove={() => setPresent(false)}
      />
      {open && <p className="text-muted">00:12 · 先完成录音和工作模式的衔接。</p>}
    </>
  );
}

/** Shows the rows of the workspace sidebar, and the chip of a meeting that is attached to a thread. */
export function ShellRowsDemo({ recording, onRecording }: ShellRowsDemoProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  // A mode change swaps the component in the scroll area and unmounts the old one. Recordings
  // deleted in `RecordHistoryDemo` are therefore back after a switch to work mode and back to
  // record mode.
  const [mode, setMode] = useState<WorkspaceMode>('record');
  // Both the wide and the collapsed switch spread this object, so they show the same mode and a
  // click on either moves both.
  const modeSwitch = { mode, capturing: recording, onChange: setMode };
  const searchLabel = t('ui2.shell.sidebar.search');
  return (
    <>
      <div className="vl-card @container flex w-80 max-w-full flex-col gap-3 p-2">
        <WorkspaceModeSwitch {...modeSwitch} />
        <div className="flex flex-col gap-px">
          <ActionRow {...{ mode, recording, onRecording }} />
          <ShellRow
            collapsed={false}
            icon={SearchIcon}
            label={searchLabel}
            shortcut="Mod+K"
            onClick={() => showToast(searchLabel, 'info')}
          />
        </div>
        <div className="max-h-72 overflow-y-auto">
          {mode === 'record' ? <RecordHistoryDemo /> : <ProjectRowsDemo />}
        </div>
      </div>
      <div className="grid min-w-0 grid-cols-1 gap-8">
        <div className="flex items-start gap-4">
          <div className="vl-card w-16 shrink-0 p-2">
            <WorkspaceModeSwitch collapsed {...modeSwitch} />
          </div>
          <div className="grid min-w-0 justify-items-start gap-2">
            <ThreadChip recording={recording} />
          </div>
        </div>
        <RecordingImportDemo />
      </div>
    </>
  );
}
