const { readFileSync } = require('node:fs');

const MARK = /^simple-icons\/icons\/[\w-]+\.svg$/;

/**
 * Babel plugin: `import x from 'simple-icons/icons/x.svg'` becomes a constant with the data of the mark's one path, in a
 * square of 24 by 24. The package itself stays out of the bundle.
 */
module.exports = ({ types }) => ({
  visitor: {
    ImportDeclaration(path) {
      const { source, specifiers } = path.node;
      if (!MARK.test(source.value)) return;
      const [, data] = /<path d="([^"]+)"/.exec(readFileSync(require.resolve(source.value), 'utf8'));
      const { name } = specifiers[0].local;
      path.scope.removeBinding(name);
      const [constant] = path.replaceWithMultiple([
        types.variableDeclaration('const', [
          types.variableDeclarator(types.identifier(name), types.stringLiteral(data)),
        ]),
      ]);
      path.scope.registerDeclaration(constant);
    },
  },
});
