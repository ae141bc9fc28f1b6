/*
 * Lets the user pick or create a folder for a moment, and rename the moment if that is allowed.
 * `usePlacement` holds the folders, the choice and the error, while this form holds the title, the
 * search text and whether a new folder is being named. Saving and removing both go through
 * `sheet.submit` and then `attempt`, which is given the message for a failure. The parent owns
 * `busy` and `run`, so the form and the window around it agree on whether work is going on.
 */
import { useContext, useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment, MomentKnowledge } from '#models/moments/moment.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import type { RunAlone } from '#ui/base/useOneAtATime.ts';
import { EnclosingSheet } from '#ui/form/enclosingSheet.ts';
import { SearchField } from '#ui/form/SearchField.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { FolderPlusIcon } from '#ui/icons/icons.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { FolderOptions } from './FolderOptions.tsx';
import { NewFolderForm } from './NewFolderForm.tsx';
import { usePlacement } from './usePlacement.ts';

/**
 * The form shows one extra button at most: if `onRemove` is given, `onManage` has no button.
 */
export interface PlacementActions {
  onClose: () => void;
  /**
   * Saves the choice and closes the window. `knowledge` is undefined if the folder stays the same. If the promise is
   * rejected, the window shows an error.
   */
  onSave: (title: string, knowledge?: MomentKnowledge) => Promise<unknown>;
  /** Opens the page of the knowledge base. */
  onManage?: () => void;
  /** Removes the moment from the knowledge base. */
  onRemove?: () => Promise<unknown>;
  /** Whether the user can also rename the moment. */
  allowRename?: boolean;
}

interface PlacementFormProps extends PlacementActions {
  moment: Moment;
  busy: boolean;
  /**
   * Handed on to `usePlacement`. It has to be the function that belongs to `busy`, or the fields
   * would stay enabled during the work.
   */
  run: RunAlone;
}

/** Shows the folders to choose from, and the buttons that save or cancel. */
export function PlacementForm({
  moment,
  busy,
  run,
  onClose,
  onSave,
  onManage,
  onRemove,
  allowRename = false,
}: PlacementFormProps) {
  const { t } = useTranslation();
  // Read from the moment once. `KnowledgePlacement` uses the moment's id as the key, so another
  // moment gets a fresh form instead of the old title.
  const [title, setTitle] = useState(moment.title);
  const sheet = useContext(EnclosingSheet);
  const choice = usePlacement(moment, run);
  const { folders, areKnown, folderName, error, attempt } = choice;
  const [query, setQuery] = useState('');
  /** Whether the user is naming a new folder. */
  const [creating, setCreating] = useState(false);
  const name = normalizeName(title);
  // Saving waits until the user has created the new folder or cancelled, so that a name still
  // being typed isn't dropped unnoticed. An empty title blocks saving only if the title can be
  // edited; otherwise the user would have no way to fill it in.
  const canSave = choice.canSave && !creating && (!allowRename || name !== '');
  // The normalized title is passed even if renaming isn't allowed, so `onSave` can't take its
  // presence as a sign of a change.
  const save = () =>
    attempt(() => onSave(name, choice.changedKnowledge()), t('knowledge.saveFailed'));

  // On success, the name form closes and the search is cleared, since a leftover query could hide
  // other folders and hides the option for no folder. On failure, the name form stays open with
  // the typed name. The result goes back to `NewFolderForm` as its submit result.
  async function createFolder(newName: string): Promise<boolean> {
    const isChosen = await choice.createFolder(newName);
    if (isChosen) {
      setCreating(false);
      setQuery('');
    }
    return isChosen;
  }

  // The name form starts with the search text: a user who searches for 'Rowing' without a match
  // can create 'Rowing' without typing it again. It replaces the button that opens it, and that
  // button stays disabled until the folders are known. The line about the destination names the
  // current choice even if the search hides that folder.
  return (
    <div className="grid gap-4">
      {allowRename && (
        <TextField
          label={t('knowledge.documentName')}
          maxLength={512}
          disabled={busy}
          value={title}
          onChange={({ target }) => setTitle(target.value)}
        />
      )}
      <SearchField
        label={t('knowledge.searchFolders')}
        disabled={busy}
        value={query}
        onChange={({ target }) => setQuery(target.value)}
      />
      <LoadedView
        loaded={folders}
        message={t('knowledge.loadFailed')}
        placeholder={
          <div className="grid min-h-24 place-content-center text-muted">
            <Spinner />
          </div>
        }
      >
        {(known) => (
          <FolderOptions
            folders={known}
            query={query}
            chosenId={choice.folderId}
            disabled={busy}
            onChoose={choice.choose}
          />
        )}
      </LoadedView>
      {creating ? (
        <NewFolderForm
          initialName={query}
          busy={busy}
          onCreate={createFolder}
          onCancel={() => setCreating(false)}
        />
      ) : (
        <Button
          variant="ghost"
          size="sm"
          className="justify-self-start"
          disabled={busy || !areKnown}
          onClick={() => {
            // An error from an earlier attempt would otherwise remain visible below the new name
            // form.
            choice.clearError();
            setCreating(true);
          }}
        >
          <FolderPlusIcon size={16} />
          {t('knowledge.createFolder')}
        </Button>
      )}
      {error && <ErrorNotice message={error} />}
      <p className="text-sm text-muted">
        {t('knowledge.destination', { name: folderName ?? t('knowledge.noFolder') })}
      </p>
      <div className="flex flex-wrap items-center justify-between gap-2">
        {onRemove ? (
          <Button
            variant="ghost"
            size="sm"
            className="text-danger"
            disabled={busy}
            onClick={() => void sheet.submit(() => attempt(onRemove, t('knowledge.deleteFailed')))}
          >
            {t('knowledge.removeMoment')}
          </Button>
        ) : (
          onManage && (
            <Button
              variant="ghost"
              size="sm"
              disabled={busy}
              onClick={() => {
                // The window closes first, so that it doesn't stay open over the page that
                // `onManage` opens.
                onClose();
                onManage();
              }}
            >
              {t('knowledge.openLibrary')}
            </Button>
          )
        )}
        <div className="ml-auto">
          <SheetActions
            busy={busy}
            disabled={!canSave}
            onCancel={onClose}
            onConfirm={() => void sheet.submit(save)}
          >
            {t(moment.knowledge ? 'knowledge.save' : 'knowledge.archive')}
          </SheetActions>
        </div>
      </div>
    </div>
  );
}
