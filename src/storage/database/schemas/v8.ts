/**
 * People can add their own nodes.
 */
import { now } from './fields';
import { v7 } from './v7';
import { version } from './version';

const CustomNodeSchema = {
  schema: {
    name: 'CustomNode',
    properties: {
      endpoint: 'string',
      name: 'string',
      explorerTx: 'string',
      explorerAccount: 'string',
      registerAt: now,
      updatedAt: now,
    },
  },
} as const;

/**
 * The list of steps is empty, so the migration changes no stored object, and the entries of v7 are
 * carried over as they are.
 */
export const v8 = version(8, { ...v7.schemas, CustomNodeSchema }, []);
