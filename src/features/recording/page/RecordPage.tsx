/*
 * Shows the notice of an unbuilt page and, outside a workspace, an account button for narrow
 * screens above it.
 */
import '#base/unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';
import { useSurroundings } from '#ui/page/surroundings.ts';

export default function RecordPage() {
  const { inWorkspace, AccountButton } = useSurroundings();
  return (
    <>
      {!inWorkspace && AccountButton && <AccountButton className="m-3 md:hidden" />}
      <NotBuiltPage />
    </>
  );
}
