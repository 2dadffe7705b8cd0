const { transformSync } = require('esbuild');

/**
 * Babel plugin: a file `x.script.ts` is a script for a web page that the app makes. `require('./x.script')` gives its
 * text, ready to stand in a `<script>`.
 */
module.exports = ({ types }) => ({
  visitor: {
    Program(program, { file, filename }) {
      if (!filename?.endsWith('.script.ts')) return;
      const { code } = transformSync(file.code, { loader: 'ts', format: 'iife', target: 'es2019' });
      const exported = types.memberExpression(types.identifier('module'), types.identifier('exports'));
      program.node.body = [
        types.expressionStatement(types.assignmentExpression('=', exported, types.stringLiteral(code))),
      ];
      program.stop();
    },
  },
});
