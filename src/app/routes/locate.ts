import { branchDestinations } from './destinations.ts';
import { isOutsideShop, pathOf } from './redirects.ts';
import type { At, Route } from './route.ts';
import { branchRoutes, fullScreenRoutes } from './route-table.ts';

const patterns = [
  ...fullScreenRoutes.map((route) => ({ route, branch: undefined })),
  ...branchDestinations.flatMap(({ key }, branch) =>
    (branchRoutes[key] ?? []).map((route) => ({ route, branch })),
  ),
].map((entry) => ({
  ...entry,
  fits: new RegExp(`^${entry.route.path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`),
}));

interface Located {
  readonly route: Route;
  /** The branch that the page belongs to. Undefined for pages that cover the shell. */
  readonly branch: number | undefined;
  readonly at: Omit<At, 'extra'>;
}

/** Finds the route for a location. */
export function locate(url: string): Located | undefined {
  const path = pathOf(url);
  for (const { route, branch, fits } of patterns) {
    const match = fits.exec(path);
    if (!match) continue;
    const params = Object.entries(match.groups ?? {}).map(([name, value]) => [name, decode(value)]);
    const query = new URLSearchParams(url.split('?')[1]);
    return {
      route,
      branch,
      at: { params: Object.fromEntries(params), query: (name) => query.get(name) ?? undefined },
    };
  }
  return undefined;
}

/** The pages to open for a location: its own page, and those above it in the hierarchy, to go back to. */
export interface Place {
  /** Undefined if the page covers the shell, whatever branch is below. */
  readonly branch: number | undefined;
  readonly stack: readonly string[];
  readonly over: readonly string[];
  readonly outsideShop: boolean;
}

export function placeOf(url: string): Place {
  const path = pathOf(url);
  const steps = path.split('/');
  const above = steps.slice(2).map((_step, index) => steps.slice(0, index + 2).join('/'));
  const urls = locate(url) ? [...above.filter(locate), url] : [url];
  const inBranch = (one: string) => locate(one)?.branch !== undefined;
  return {
    branch: urls.map((one) => locate(one)?.branch).find((branch) => branch !== undefined),
    stack: urls.filter(inBranch),
    over: urls.filter((one) => !inBranch(one)),
    outsideShop: isOutsideShop(path),
  };
}

function decode(value: string): string {
  try {
    return decodeURIComponent(value);
  } catch {
    return value;
  }
}
