import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { AudioLinesIcon, BriefcaseIcon } from '#ui/icons/icons.ts';
import type { WorkspaceMode } from './workspaceMode.ts';

const modes = [
  { mode: 'record', Icon: AudioLinesIcon },
  { mode: 'work', Icon: BriefcaseIcon },
] as const;

/** Both buttons have the same width, unless one of them needs more. */
const sharedWidth = 'grid-cols-[repeat(2,minmax(min-content,1fr))]';

interface WorkspaceModeSwitchProps {
  mode: WorkspaceMode;
  collapsed?: boolean;
  /** Whether a recording is running or paused. */
  capturing: boolean;
  onChange: (mode: WorkspaceMode) => void;
}

/** Shows on every page that a recording is running or paused. */
function RecordingMark() {
  const { t } = useTranslation();
  const paused = useRecorderStore(isPaused);
  return (
    <span
      className={cn(
        'absolute top-0.5 right-0.5 size-1.5 rounded-full',
        paused ? 'bg-faint' : 'bg-danger',
      )}
    >
      <span className="sr-only">
        {t(paused ? 'record.titlePaused' : 'ui2.shell.sidebar.recording')}
      </span>
    </span>
  );
}

/** Switches between the two sides of the workspace: recordings, and work with the assistant. */
export function WorkspaceModeSwitch({
  mode: current,
  collapsed = false,
  capturing,
  onChange,
}: WorkspaceModeSwitchProps) {
  const { t } = useTranslation();
  return (
    <div
      // A `fieldset` would announce a form to screen readers.
      role="group"
      aria-label={t('ui2.shell.workspace.mode')}
      className={cn('vl-segmented', collapsed ? 'mx-auto' : sharedWidth)}
    >
      {modes.map(({ mode, Icon }) => {
        const label = t(`ui2.shell.workspace.${mode}`);
        return (
          <button
            key={mode}
            type="button"
            aria-pressed={mode === current}
            data-tooltip={label}
            className="vl-segmented__tab relative px-2 text-[0.8125rem] pointer-coarse:min-h-11 max-md:min-h-11"
            onClick={() => onChange(mode)}
          >
            <Icon size={16} strokeWidth={1.8} className="shrink-0" />
            <span className={collapsed ? 'sr-only' : 'truncate @max-[18rem]:sr-only'}>{label}</span>
            {mode === 'record' && capturing && <RecordingMark />}
          </button>
        );
      })}
    </div>
  );
}
