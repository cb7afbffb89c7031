import { useEffect } from 'react';

/** Names the visible page in the browser's tab and for screen readers. */
export function useDocumentTitle(title: string | undefined): void {
  useEffect(() => {
    if (title) document.title = title === 'Tolvanix' ? title : `${title} · Tolvanix`;
  }, [title]);
}
