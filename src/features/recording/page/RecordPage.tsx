import '#base/unbuilt.ts';
import { AccountDrawerTrigger } from '#shell/frame/AccountDrawerTrigger.tsx';
import { useShellLayoutStore } from '#shell/layout/shellLayoutStore.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function RecordPage() {
  const framed = useShellLayoutStore(({ active }) => active);
  return (
    <>
      {!framed && <AccountDrawerTrigger className="m-3 md:hidden" />}
      <NotBuiltPage titleKey="nav.record" />
    </>
  );
}
