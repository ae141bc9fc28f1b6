/** A row of the workspace sidebar. What hides or shows on it belongs to the `group/row` around it. */
export const rowLook =
  'flex h-8 w-full min-w-0 items-center gap-2 rounded-md px-2 text-left text-sm text-ink transition-colors group-hover/row:bg-ink/5 hover:bg-ink/5 focus-visible:-outline-offset-2 aria-[current=page]:bg-ink/8 aria-[current=page]:font-medium pointer-coarse:h-11';

/** The same as a square around its icon, for the collapsed sidebar. */
export const railLook = 'mx-auto size-9 justify-center px-0 pointer-coarse:size-11';

/** The buttons at the end of a row show when the row is under the pointer or has the focus. */
export const rowActionsLook =
  'absolute inset-y-0 right-1 flex items-center opacity-0 transition-opacity group-focus-within/row:opacity-100 group-hover/row:opacity-100 has-aria-expanded:opacity-100 pointer-coarse:opacity-100';

export const rowActionLook =
  'size-6 text-muted transition-colors not-disabled:hover:bg-ink/8 not-disabled:hover:text-ink disabled:opacity-45 pointer-coarse:size-11';
