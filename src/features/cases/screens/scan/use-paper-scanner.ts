import { newId } from '#core/data/new-id.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useScanner } from '#core/ui/scan/use-scanner.ts';
import { lookUpPath } from '../../paths.ts';

/**
 * Looks up what is scanned on a page that covers the shell, as the shell does on its own pages: the next customer shows their
 * paper while the last one's is still open. Not for pages that are filled in.
 */
export function usePaperScanner(): void {
  const navigator = useNavigator();
  useScanner((code) => navigator.go(lookUpPath(code, newId())));
}
