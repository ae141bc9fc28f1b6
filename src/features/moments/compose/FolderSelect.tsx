import type { KnowledgeFolderRecord } from '#features/knowledge/calls.ts';
import { useTranslation } from '#i18n/texts.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';

interface FolderSelectProps {
  value?: number;
  folders: KnowledgeFolderRecord[];
  failure?: unknown;
  onRetry?: () => void;
  disabled: boolean;
  onChange: (id?: number) => void;
}

/** Lets the user choose the knowledge folder for new content. */
export function FolderSelect({
  value = 0,
  folders,
  failure,
  onRetry,
  disabled,
  onChange,
}: FolderSelectProps) {
  const { t } = useTranslation();
  return (
    <>
      <label className="flex items-center gap-3 text-sm">
        <span className="text-muted">{t('knowledge.folder')}</span>
        <select
          className="vl-input min-w-0 flex-1"
          value={value}
          disabled={disabled}
          onChange={({ target }) => onChange(Number(target.value) || undefined)}
        >
          <option value={0}>{t('knowledge.noFolder')}</option>
          {folders.map(({ id, name }) => (
            <option key={id} value={id}>
              {name}
            </option>
          ))}
        </select>
      </label>
      {onRetry && <LoadFailedView variant="inline" cause={failure} onRetry={onRetry} />}
    </>
  );
}
