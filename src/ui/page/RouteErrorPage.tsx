import '#unbuilt.ts';
import type { ReactNode } from 'react';
import { useTranslation } from '#ui/i18n/texts.ts';

/** Stands where a route has no page, or its page failed. */
export function RouteErrorPage({ missing, children }: { missing: boolean; children: ReactNode }) {
  const { t } = useTranslation();
  return (
    <main className="mx-auto flex max-w-2xl flex-col gap-4 px-6 py-12">
      <h1 className="text-2xl font-semibold">
        {t(missing ? 'common.pageNotFound' : 'common.pageLoadFailed')}
      </h1>
      <div className="flex flex-wrap gap-3">{children}</div>
    </main>
  );
}
