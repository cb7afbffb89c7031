import { expect, it } from 'vitest';
import { isPrivateIpv4, searchNetwork } from './network-search.ts';

it('asks each neighbour once, some at a time, and never itself', async () => {
  const asked: string[] = [];
  let open = 0;
  let most = 0;
  const found = await searchNetwork(['192.168.1.20', '192.168.1.21'], async (host) => {
    asked.push(host);
    most = Math.max(most, ++open);
    // Yields while the probe counts as open, so that others can start. Without this, the highest
    // count would stay at 1.
    await null;
    open--;
    return host === '192.168.1.50';
  });
  expect(found).toEqual([{ name: '192.168.1.50:9100', address: '192.168.1.50:9100' }]);
  // Both own addresses share one network: 254 hosts less these 2 leaves 252.
  expect([asked.length, new Set(asked).size, most]).toEqual([252, 252, 64]);
  expect(asked).not.toContain('192.168.1.20');
});

it('knows the addresses of a shop', () => {
  const own = ['10.0.0.7', '172.16.0.1', '172.31.255.255', '192.168.1.20'];
  const others = [
    '172.15.0.1',
    '172.32.0.1',
    '192.169.0.1',
    '127.0.0.1',
    '169.254.3.4',
    '8.8.8.8',
    '192.168.1',
    'fe80::1',
  ];
  expect([...own, ...others].filter(isPrivateIpv4)).toEqual(own);
});
