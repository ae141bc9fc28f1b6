import { useEffect } from 'react';

/** Shows the part of the page that the address names. The browser looks for it before the page is drawn. */
export function useNamedPlace(): void {
  useEffect(() => {
    const { hash } = window.location;
    const parts = [...document.querySelectorAll('[id]')];
    // An address writes letters of other scripts in its own way.
    parts.find(({ id }) => encodeURI(`#${id}`) === hash)?.scrollIntoView();
  }, []);
}
