// Runs before the page's own code.
const shifts = [];
const watcher = new PerformanceObserver((list) => shifts.push(...list.getEntries()));
watcher.observe({ type: 'layout-shift' });

/** What has moved by itself since the last call, if it is more than browsers call good. */
window.takeMoves = () => {
  shifts.push(...watcher.takeRecords());
  const moves = shifts.splice(0).filter(({ hadRecentInput }) => !hadRecentInput);
  const share = moves.reduce((sum, { value }) => sum + value, 0);
  return share > 0.1
    ? [`moves while it loads (${share.toFixed(2)}): ${moves.flatMap(nameMoved).join(', ')}`]
    : [];
};

const nameMoved = ({ sources }) =>
  sources.map(({ node, previousRect, currentRect }) => {
    const named = (node?.closest ? node : node?.parentElement)?.closest('[data-testid]');
    const by = currentRect.y - previousRect.y || currentRect.x - previousRect.x;
    return `${named?.dataset.testid ?? node?.nodeName} by ${Math.round(by)} px`;
  });
