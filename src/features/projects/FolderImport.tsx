import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ignoreDoubleClick } from '#ui/base/ignoreDoubleClick.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { FolderPlusIcon } from '#ui/icons/icons.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { projectLimits } from './projectLimits.ts';
import { useLocalProjectImport } from './useLocalProjectImport.ts';

export interface FolderImportProps {
  /** Whether to show only an icon, for the header of a list. */
  compact?: boolean;
  /** Whether to show the button as a row of the sidebar. */
  row?: boolean;
}

/**
 * Shows a button that creates a project from a folder on this computer. A form opens only if the user has to enter
 * another name or pick the folder again.
 */
export function FolderImport({ compact, row }: FolderImportProps) {
  const { t } = useTranslation();
  const { busy, waiting, nameErrorText, start, retry, close, changeName } = useLocalProjectImport();
  /** Whether the project has already been created, and only its folder is missing. */
  const hasProject = waiting?.project !== undefined;
  const label = t('projects.workspace.addFolder');
  const addFolder = ignoreDoubleClick(() => void start());

  const opener = compact ? (
    <IconButton aria-label={label} className="vl-row-action" disabled={busy} onClick={addFolder}>
      <FolderPlusIcon size={14} />
    </IconButton>
  ) : (
    <Button
      variant={row ? 'ghost' : 'secondary'}
      size="sm"
      className={row ? 'w-full justify-start' : undefined}
      loading={busy && !waiting}
      onClick={addFolder}
    >
      <FolderPlusIcon size={15} />
      {label}
    </Button>
  );
  return (
    <>
      {opener}
      <EditorSheet
        open={waiting !== undefined}
        saving={busy}
        title={label}
        width="min(26rem, 100%)"
        onClose={close}
      >
        <Form className="grid gap-4" onSubmit={retry}>
          <TextField
            label={t('projects.form.name')}
            data-autofocus=""
            value={waiting?.name ?? ''}
            maxLength={projectLimits.name}
            disabled={busy || hasProject}
            error={nameErrorText}
            onChange={({ target }) => changeName(target.value)}
          />
          <SheetActions busy={busy} onCancel={close}>
            {t(hasProject ? 'projects.local.bind' : 'projects.workspace.open')}
          </SheetActions>
        </Form>
      </EditorSheet>
    </>
  );
}
